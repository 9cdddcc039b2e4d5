#pragma once

#include <cstdint>
#include <vector>

namespace engine::detail {

// Cuts triangles at a line: keeps the part where `distance(vertex)` is positive. `between(a, b, t)` makes the
// vertices on the line. New triangles are appended to `indices` from `first` on, which replace the old ones.
template <class Vertex, class Index, class Distance, class Between>
void ClipTriangles(std::vector<Vertex>& vertices, std::vector<Index>& indices, size_t first,
                   Distance distance, Between between) {
  const size_t end = indices.size();
  size_t kept = first;
  static thread_local std::vector<Index> cut;
  cut.clear();
  for (size_t i = first; i < end; i += 3) {
    const Index corner[3] = {indices[i], indices[i + 1], indices[i + 2]};
    const float d[3] = {distance(vertices[corner[0]]), distance(vertices[corner[1]]),
                        distance(vertices[corner[2]])};
    const int inside = (d[0] >= 0) + (d[1] >= 0) + (d[2] >= 0);
    if (inside == 0) continue;
    if (inside == 3) {
      for (const Index c : corner) indices[kept++] = c;
      continue;
    }
    // Starts with the corner that stands alone on its side.
    int alone = 0;
    while ((d[alone] >= 0) != (inside == 1)) ++alone;
    const int next = (alone + 1) % 3, last = (alone + 2) % 3;
    const auto crossing = [&](int from, int to) {
      vertices.push_back(between(vertices[corner[from]], vertices[corner[to]], d[from] / (d[from] - d[to])));
      return Index(vertices.size() - 1);
    };
    const Index a = crossing(alone, next), b = crossing(alone, last);
    if (inside == 1) {
      cut.insert(cut.end(), {corner[alone], a, b});
    } else {
      cut.insert(cut.end(), {a, corner[next], corner[last], a, corner[last], b});
    }
  }
  indices.resize(kept);
  indices.insert(indices.end(), cut.begin(), cut.end());
}

}  // namespace engine::detail
