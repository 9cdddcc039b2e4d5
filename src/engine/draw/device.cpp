/*
 * Draws triangles in batches through OpenGL ES 3, first into a picture of its own or into render
 * textures, and then copies its own picture to the window. All state of the context is in one
 * static Card, while each texture keeps its OpenGL names together with the number of the opening
 * that made them. Open comes first and SetScreenSize after it, then Draw and Present for each
 * frame. Textures reach the card when a call first needs them, through Bind and Upload, or part by
 * part ahead of that through Send. Names of a closed context are dropped by DataOf when their
 * texture is next used.
 */
#include "engine/draw/device.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/app/log.h"
#include "engine/draw/texture_data.h"
#include "engine/draw/window.h"

namespace engine {
namespace {

// The locations are those that MakeBuffers sets up, and the two must change together. Turning y
// round puts the top of a picture into row 0, so sampling a target and reading it back need no
// flip; Present turns the screen's picture for the window.
constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 textureAt;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec4 extra;
out vec2 uv;
out vec4 colour;
out vec4 glow;
void main() {
  uv = textureAt;
  colour = tint;
  glow = extra;
  gl_Position = vec4(position.x, -position.y, 0.0, 1.0);  // all targets have their top row first
})";

// Stands before each entry of kPrograms. The two vectors of values take the eight floats of
// DeviceCall::values in their order.
constexpr const char* kFragmentHead = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform vec4 values[2];
in vec2 uv;
in vec4 colour;
in vec4 glow;
out vec4 result;
)";

// The order is that of enum Program, whose value is the index here. Plain adds glow with an alpha
// of 0, so it brightens without covering more. InnerOutline looks in 12 directions, 30 degrees
// apart, and draws nothing where all of them are opaque. In Rounded, with radii of 0.25, the place
// (0.05, 0.05) gives 0.2 / 0.25 = 0.8 on both axes, a length of 1.13, and is cut off; (0.125,
// 0.125) gives 0.71 and stays. Blur divides by the sum of its weights, which keeps the brightness.
constexpr const char* kPrograms[] = {
    // Plain
    R"(void main() {
  vec4 texel = texture(picture, uv);
  result = texel * colour + vec4(glow.rgb * texel.a, 0.0);
})",
    // Mask
    R"(void main() {
  if (texture(picture, uv).a * colour.a < 0.5) discard;
  result = vec4(1.0);
})",
    // InnerOutline: opaque pixels with a clear one within so many pixels; what lies outside of the picture
    // is. Drivers would unroll a loop of a known length, and compile it for long in the middle of a song.
    R"(void main() {
  vec4 texel = texture(picture, uv);
  float least = texel.a;
  for (int i = 0; i < 12 + int(values[0].w); ++i) {
    float angle = float(i) * 0.5235988;
    vec2 at = uv + vec2(cos(angle), sin(angle)) * values[0].xy;
    least = at == clamp(at, values[1].xy, values[1].zw) ? min(least, texture(picture, at).a) : 0.0;
  }
  result = texel * colour * (1.0 - least);
})",
    // Rounded: values are the corners' radii as shares of width and height.
    R"(void main() {
  vec2 edge = min(glow.xy, 1.0 - glow.xy);
  vec2 corner = max(values[0].xy - edge, 0.0) / max(values[0].xy, vec2(1e-6));
  float distance = length(corner);
  float inside = 1.0 - smoothstep(1.0 - fwidth(distance), 1.0, distance);
  result = texture(picture, uv) * colour * inside;
})",
    // Blur: points on a spiral, the near ones weighing more.
    R"(void main() {
  vec4 sum = vec4(0.0);
  float weights = 0.0;
  for (int i = 0; i < 40; ++i) {
    float radius = sqrt((float(i) + 0.5) / 40.0);
    float angle = float(i) * 2.3999632;
    float weight = exp(-2.0 * radius * radius);
    vec2 at = uv + vec2(cos(angle), sin(angle)) * radius * values[0].xy;
    sum += texture(picture, clamp(at, values[1].xy, values[1].zw)) * weight;
    weights += weight;
  }
  result = sum / weights * colour;
})"};
constexpr size_t kProgramCount = std::size(kPrograms);

struct LinkedProgram {
  GLuint handle = 0;
  // Stays -1 for a program that doesn't use values; Draw then sends it none.
  GLint values = -1;
};

// Everything that lives as long as the context.
struct Card {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  // isResting makes IsOpen false though the context lives on, so that opening again is cheap.
  // hasPace says whether swapping waits for the display.
  bool withWindow = false, hasPace = false, isResting = false;
  std::array<LinkedProgram, kProgramCount> programs;
  GLuint vertexArray = 0, vertices = 0, indices = 0;
  int width = 0, height = 0;  // of the screen's picture
  // An own framebuffer rather than the window's, so its size doesn't depend on that of the window.
  GLuint screen = 0, screenTexture = 0, screenStencil = 0;
  std::vector<GLuint> leaving;  // textures that nobody needs any more
};
Card card;
// Close doesn't set it back: a texture that was last used with an earlier context can't pass for
// one of this context, even where OpenGL gives out the same names again.
uint32_t opening = 0;  // which one it is in this process

// Returns the shader even when it didn't compile, after logging why; the caller deletes it either
// way.
GLuint Compile(GLenum kind, const std::string& source) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    char message[1024] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    LogError(std::string("A shader doesn't compile: ") + message);
  }
  return shader;
}

void MakePrograms() {
  const GLuint vertexShader = Compile(GL_VERTEX_SHADER, kVertexShader);
  for (size_t i = 0; i < kProgramCount; ++i) {
    LinkedProgram& program = card.programs[i];
    program.handle = glCreateProgram();
    const GLuint fragmentShader = Compile(GL_FRAGMENT_SHADER, std::string(kFragmentHead) + kPrograms[i]);
    glAttachShader(program.handle, vertexShader);
    glAttachShader(program.handle, fragmentShader);
    glLinkProgram(program.handle);
    glDeleteShader(fragmentShader);
    // glUniform1i writes to the program in use, so this has to come first. All programs read their
    // picture from unit 0, the unit that textures are bound to here.
    glUseProgram(program.handle);
    glUniform1i(glGetUniformLocation(program.handle, "picture"), 0);
    program.values = glGetUniformLocation(program.handle, "values");
  }
  // Shaders that are attached to a program live on until the program goes, so deleting them here
  // is only letting go of the names.
  glDeleteShader(vertexShader);
}

void MakeBuffers() {
  // The vertex array remembers the attributes and the index buffer, but not which buffer is bound
  // to GL_ARRAY_BUFFER. That is why Draw binds the vertex buffer again and not the index buffer.
  // The buffers must be bound before the attributes are described, as each attribute takes the
  // vertex buffer of that moment.
  glGenVertexArrays(1, &card.vertexArray);
  glBindVertexArray(card.vertexArray);
  glGenBuffers(1, &card.vertices);
  glGenBuffers(1, &card.indices);
  glBindBuffer(GL_ARRAY_BUFFER, card.vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card.indices);
  constexpr GLsizei kStride = sizeof(DeviceVertex);
  const auto attribute = [](GLuint index, GLint size, GLenum type, size_t offset) {
    glEnableVertexAttribArray(index);
    // Bytes are normalised, so 255 arrives in the shader as 1.0; floats arrive as they are.
    glVertexAttribPointer(index, size, type, type == GL_UNSIGNED_BYTE, kStride,
                          reinterpret_cast<void*>(offset));
  };
  attribute(0, 2, GL_FLOAT, offsetof(DeviceVertex, position));
  attribute(1, 2, GL_FLOAT, offsetof(DeviceVertex, uv));
  attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(DeviceVertex, colour));
  attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(DeviceVertex, glow));
}

// A picture to draw into, with room for masks.
void MakeFramebuffer(int width, int height, GLuint& framebuffer, GLuint& texture, GLuint& stencil) {
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  // The default filter wants mipmaps, and without them the texture would count as incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glGenRenderbuffers(1, &stencil);
  glBindRenderbuffer(GL_RENDERBUFFER, stencil);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
  // New storage has undefined contents. The framebuffer stays bound afterwards, and so does the
  // texture.
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

std::string ReadBoundFramebuffer(int width, int height) {
  std::string pixels(size_t(width) * size_t(height) * 4, '\0');
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  Unpremultiply(pixels);
  return pixels;
}

// A whole room's pictures at once would hold up the frame. They don't wait for long, as each takes some
// megabytes.
constexpr size_t kMostLeaving = 32;
// Takes up to four from the end of the list, once per Draw: 32 waiting textures are gone after 8
// calls if no others join them.
void ForgetSome() {
  const size_t some = std::min<size_t>(card.leaving.size(), 4);
  glDeleteTextures(GLsizei(some), card.leaving.data() + card.leaving.size() - some);
  card.leaving.resize(card.leaving.size() - some);
}

}  // namespace

bool Device::IsOpen() {
  return card.context && !card.isResting;
}

void Device::Rest() {
  card.isResting = true;
}

bool Device::Open(bool withWindow) {
  // Comes before the question below, so that IsOpen then tells just whether there is a context.
  card.isResting = false;
  if (IsOpen()) {
    // A device with a window serves a run without one too. The other way round it has to be opened
    // anew, and textures are uploaded again when they are next used.
    if (card.withWindow || !withWindow) return true;
    Close();
  }
  // Pictures of a run without a window need no display. Without a desktop there may still be a bare screen;
  // asking for the others would only make their libraries complain.
  const bool hasDesktop =
      SDL_getenv("DISPLAY") || SDL_getenv("XDG_RUNTIME_DIR") || SDL_getenv("SDL_VIDEODRIVER");
  const char* driver = !withWindow ? "offscreen" : hasDesktop ? nullptr : "KMSDRM";
  // Who asked for a window tells the player.
  const auto fail = [withWindow](const char* what) {
    if (!withWindow) LogError(std::string(what) + SDL_GetError());
    return false;
  };
  // Close leaves SDL's video running, so a later opening finds it initialised and skips this step.
  if (SDL_WasInit(SDL_INIT_VIDEO) ? 0 : driver ? SDL_VideoInit(driver) : SDL_InitSubSystem(SDL_INIT_VIDEO))
    return fail("No display: ");
  // Where it finds no display, SDL may take to drawing into memory, unasked.
  if (withWindow && !SDL_getenv("SDL_VIDEODRIVER") &&
      SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
    // Shut down again, so that the next attempt starts by looking for a display. The error is set
    // by hand because SDL itself saw no failure.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_SetError("none was found");
    return fail("No display: ");
  }
  // SDL reads these attributes when it makes the window and the context, so they must be set
  // before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  card.window = detail::MakeWindow(withWindow);
  card.context = card.window ? SDL_GL_CreateContext(card.window) : nullptr;
  if (!card.context) {
    fail("No graphics: ");
    if (card.window) SDL_DestroyWindow(card.window);
    card.window = nullptr;
    return false;
  }
  card.withWindow = withWindow;
  ++opening;
  // What draws into memory accepts an interval, and keeps none.
  card.hasPace = withWindow && SDL_GL_SetSwapInterval(1) == 0 &&
                 SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
  MakePrograms();
  MakeBuffers();
  // By default OpenGL expects rows to start at multiples of 4 bytes. An alpha texture that is 5
  // pixels wide has rows of 5 bytes, and would be read as if they had 8.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  return true;
}

void Device::Close() {
  // The context takes its textures, buffers and programs with it, including those that wait in
  // leaving, so they aren't deleted one by one.
  if (card.context) SDL_GL_DeleteContext(card.context);
  if (card.window) SDL_DestroyWindow(card.window);
  card = {};
}

void Device::SetScreenSize(int width, int height) {
  // After Close the remembered size is 0 by 0, so the first call after a new opening makes the
  // framebuffer again even for the same size.
  if (!IsOpen() || (width == card.width && height == card.height)) return;
  if (card.screen) {
    glDeleteFramebuffers(1, &card.screen);
    glDeleteTextures(1, &card.screenTexture);
    glDeleteRenderbuffers(1, &card.screenStencil);
  }
  card.width = width;
  card.height = height;
  MakeFramebuffer(width, height, card.screen, card.screenTexture, card.screenStencil);
}

// --- Textures ---

void Device::Forget(Texture::Data& texture) {
  // Asks for the context and not for IsOpen, as a resting device still holds its textures. Names
  // from an earlier opening went with their context, and the same numbers may now belong to
  // others.
  if (!card.context || texture.opening != opening || !texture.handle) return;
  if (card.leaving.size() < kMostLeaving) card.leaving.push_back(texture.handle);
  else glDeleteTextures(1, &texture.handle);
  if (texture.framebuffer) glDeleteFramebuffers(1, &texture.framebuffer);
  if (texture.stencil) glDeleteRenderbuffers(1, &texture.stencil);
}

Texture::Data& Device::DataOf(const Texture& texture) {
  Texture::Data& data = *texture.data_;
  // First use since this opening: the old names are dropped without deleting them, and pixels in
  // memory count as changed from the first row to the last. Without pixels the range stays empty
  // until Upload gets them.
  if (data.opening != opening) {
    data.opening = opening;
    data.handle = data.framebuffer = data.stencil = 0;
    data.changedFrom = 0;
    data.changedTo = data.pixels.empty() ? 0 : texture.height_;
  }
  return data;
}

bool Device::HasNews(const Texture& texture) {
  const Texture::Data& data = DataOf(texture);
  // Another filter or wrapping counts as news too, though it sends no pixels.
  return data.changedFrom < data.changedTo || !data.handle || data.smooth != texture.smooth ||
         data.repeat != texture.repeat;
}

void Device::MakeTarget(Texture::Data& target, int width, int height) {
  if (!target.framebuffer) MakeFramebuffer(width, height, target.framebuffer, target.handle, target.stencil);
}

// Brings changed rows to the card, at most mostRows of them, and keeps the rest of the range for
// the next call. A texture that already has a handle must be bound by the caller; a new one is
// made and bound here.
void Device::Upload(const Texture& texture, int mostRows) {
  Texture::Data& data = *texture.data_;
  const GLenum format = data.isAlpha ? GL_RED : GL_RGBA;
  const int width = texture.width_;
  const bool isNew = !data.handle;
  if (isNew) {
    texture.TakeComing();
    if (data.pixels.empty()) {
      data.pixels = texture.Pixels();  // from its file
      data.isPremultiplied = false;
    }
    data.changedFrom = 0;
    data.changedTo = texture.height_;
    glGenTextures(1, &data.handle);
    glBindTexture(GL_TEXTURE_2D, data.handle);
    glTexImage2D(GL_TEXTURE_2D, 0, data.isAlpha ? GL_R8 : GL_RGBA8, width, texture.height_, 0, format,
                 GL_UNSIGNED_BYTE, nullptr);
    for (const GLenum channel :
         {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
      if (data.isAlpha) glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);  // white, premultiplied
    // The opposite of what is wanted, so that both comparisons below differ and set the parameters
    // of the new texture.
    data.smooth = !texture.smooth;
    data.repeat = !texture.repeat;
  }
  if (data.smooth != texture.smooth) {
    data.smooth = texture.smooth;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, data.smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, data.smooth ? GL_LINEAR : GL_NEAREST);
  }
  if (data.repeat != texture.repeat) {
    data.repeat = texture.repeat;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, data.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, data.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  }
  if (data.changedFrom >= data.changedTo) return;
  const int rows = std::min(data.changedTo - data.changedFrom, mostRows);
  // Room for a large picture alone takes a while: its first part comes after it.
  if (isNew && rows < data.changedTo) return;
  // Works on all pixels at once, with the first part that is sent. The flag keeps later parts from
  // doing it again: 200 at half alpha would become 100, then 50.
  if (!data.isAlpha && !std::exchange(data.isPremultiplied, true)) Premultiply(data.pixels);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, data.changedFrom, width, rows, format, GL_UNSIGNED_BYTE,
                  data.pixels.data() + size_t(data.changedFrom) * size_t(width) * (data.isAlpha ? 1 : 4));
  data.changedFrom += rows;
  if (data.changedFrom < data.changedTo) return;
  data.changedFrom = data.changedTo = 0;
  // Alpha textures keep their pixels in memory, so later changes can be sent from there.
  if (data.isAlpha) return;
  // The card has them now; who asks for them gets them from there.
  std::string().swap(data.pixels);
}

bool Device::Bind(const Texture& texture) {
  Texture::Data& data = DataOf(texture);
  // A target has something to show once a pass has drawn into it. With a window, a picture that is
  // still being loaded is left out of the frame; without one, Upload takes it first, so that the
  // result is complete.
  if (data.isTarget ? !data.framebuffer : card.withWindow && texture.IsComing()) return false;
  if (data.handle) glBindTexture(GL_TEXTURE_2D, data.handle);
  if (!data.isTarget) Upload(texture);
  return true;
}

// Meant to be called until it returns false, and true while the texture is still being loaded. For
// 2048 by 1024 pixels a part has 1048576 / 8192 = 128 rows: the first call makes room, the next
// eight send the rows, and the tenth returns false.
bool Device::Send(const Texture& texture) {
  constexpr int kBytesOfAPart = 1 << 20;
  if (!IsOpen() || !HasNews(texture)) return false;
  Texture::Data& data = DataOf(texture);
  if (data.isTarget) return false;
  if (texture.IsComing()) return true;
  if (data.handle) glBindTexture(GL_TEXTURE_2D, data.handle);
  Upload(texture, std::max(1, kBytesOfAPart / (4 * texture.width_)));
  return true;
}

std::string Device::Read(const Texture& texture) {
  const Texture::Data& data = DataOf(texture);
  GLuint framebuffer = data.framebuffer;
  // A texture that is no target has no framebuffer, so it borrows one for the reading.
  if (!framebuffer) glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (!data.framebuffer)
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, data.handle, 0);
  std::string pixels = ReadBoundFramebuffer(texture.width_, texture.height_);
  if (!data.framebuffer) glDeleteFramebuffers(1, &framebuffer);
  return pixels;
}

// --- Drawing ---

void Device::Draw(std::span<const DeviceVertex> vertices, std::span<const uint32_t> indices,
                  std::span<const DeviceCall> calls, std::span<const DevicePass> passes) {
  ForgetSome();
  glBindVertexArray(card.vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, card.vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
  // Goes to the index buffer that the vertex array remembers.
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
  glEnable(GL_BLEND);
  // For premultiplied colours: half-transparent red, (0.5, 0, 0, 0.5), over white gives (1, 0.5,
  // 0.5).
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

  // Passes run in their order, so a later one can show a target that an earlier one drew.
  for (const DevicePass& pass : passes) {
    // The last call whose state is set. It starts empty with each pass, since making a target
    // binds another texture.
    const DeviceCall* before = nullptr;
    int width = card.width, height = card.height;
    GLuint framebuffer = card.screen;
    if (pass.target) {
      width = pass.target->width();
      height = pass.target->height();
      MakeTarget(DataOf(*pass.target), width, height);
      framebuffer = pass.target->data_->framebuffer;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // Edges are rounded, not sizes, so neighbours meet without a gap: three viewports 33.4 wide
    // get the edges 0, 33, 67 and 100.
    const int x = int(std::lrint(pass.viewport.x)), right = int(std::lrint(pass.viewport.Right()));
    // The viewport counts from below, but row 0 is the top one. Of 720 rows the lower half, 0 to
    // 360, becomes y = 360 and bottom = 720.
    const int y = height - int(std::lrint(pass.viewport.Top())),
              bottom = height - int(std::lrint(pass.viewport.y));
    const bool isWhole = x <= 0 && y <= 0 && right >= width && bottom >= height;
    glViewport(x, y, right - x, bottom - y);
    if (!isWhole) {
      // A viewport doesn't limit glClear; the scissor keeps it within this pass's part.
      glEnable(GL_SCISSOR_TEST);
      glScissor(x, y, right - x, bottom - y);
    }
    // glClear obeys the stencil mask, which a mask of the pass before may have left at a single
    // bit.
    glStencilMask(0xff);
    if (pass.clears) {
      const Colour c = pass.background;
      // The background isn't premultiplied yet, unlike the colours of the vertices.
      glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    }
    glClear(GL_STENCIL_BUFFER_BIT | (pass.clears ? GL_COLOR_BUFFER_BIT : 0u));

    for (const DeviceCall& call : calls.subspan(pass.firstCall, pass.callCount)) {
      const LinkedProgram& program = card.programs[size_t(call.program)];
      if (!before || before->program != call.program) glUseProgram(program.handle);
      // Uniforms belong to their program, which may still hold those of a much earlier call, so a
      // change of program sends them again.
      if (!before || before->program != call.program || before->values != call.values)
        if (program.values >= 0) glUniform4fv(program.values, 2, call.values.data());
      if ((!before || before->texture != call.texture) && !Bind(*call.texture)) {
        // Program and values may have changed already, so the next call sets everything anew.
        before = nullptr;
        continue;
      }
      if (call.stencilWrite) {
        glEnable(GL_STENCIL_TEST);
        glStencilMask(call.stencilWrite);
        // The mask lets just the chosen bit through: with stencilWrite 4, writing 0xff sets bit 2
        // and leaves the others alone. GL_ALWAYS makes it independent of what was there.
        glStencilFunc(GL_ALWAYS, call.stencilSet ? 0xff : 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        glColorMask(false, false, false, false);
      } else if (call.stencilTest) {
        glEnable(GL_STENCIL_TEST);
        // Compares the chosen bits alone: with stencilTest 3 and stencilValue 1 it draws where bit
        // 0 is set and bit 1 is clear.
        glStencilFunc(GL_EQUAL, call.stencilValue, call.stencilTest);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
      } else if (!before || before->stencilTest || before->stencilWrite) {
        glDisable(GL_STENCIL_TEST);
      }
      glDrawElements(GL_TRIANGLES, GLsizei(call.indexCount), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(size_t(call.firstIndex) * sizeof(uint32_t)));
      // Put back at once, as later calls and the next pass's glClear need to write colours.
      if (call.stencilWrite) glColorMask(true, true, true, true);
      before = &call;
    }
    // Other passes and the clearing of new targets would be cut to this part otherwise.
    if (!isWhole) glDisable(GL_SCISSOR_TEST);
  }
}

void Device::Present(const Rect& view, int windowHeight) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, card.screen);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glDisable(GL_SCISSOR_TEST);
  // Black for what the view leaves free at the sides.
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  // The view counts down from the window's upper edge, so Top() is its lower end here. In a window
  // 1080 high, a view from 60 to 1020 is copied to rows 1020 down to 60, which turns the picture
  // upright.
  const int x = int(std::lrint(view.x)), right = int(std::lrint(view.Right()));
  const int y = int(std::lrint(view.y)), bottom = int(std::lrint(view.Top()));
  // The window's rows run upwards, the picture's down.
  glBlitFramebuffer(0, 0, card.width, card.height, x, windowHeight - y, right, windowHeight - bottom,
                    GL_COLOR_BUFFER_BIT,
                    right - x == card.width && bottom - y == card.height ? GL_NEAREST : GL_LINEAR);
  SDL_GL_SwapWindow(card.window);
}

void Device::Finish() {
  glFinish();
}

bool Device::HasPace() {
  return card.hasPace;
}

// Gives what Draw left in the screen's picture, the top row first and no longer premultiplied; it
// doesn't depend on Present.
std::string Device::ReadScreen() {
  glBindFramebuffer(GL_FRAMEBUFFER, card.screen);
  return ReadBoundFramebuffer(card.width, card.height);
}

}  // namespace engine
