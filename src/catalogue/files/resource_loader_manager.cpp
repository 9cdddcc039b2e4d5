/*
 * Turns addresses into textures and sprites and keeps the results in maps by address. A sprite is
 * looked for in sprites_, then asked of DownLoadTexture, which looks in textures_ and then goes to
 * DownloadFileUtil; on the way back each level stores what it made. loaders_ holds the finished
 * downloads themselves, so freeing a picture for good means taking it out of there as well.
 */
#include "catalogue/files/resource_loader_manager.h"

#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "catalogue/files/download_file_util.h"

namespace {

// In which earlier versions kept a picture.
std::string OlderPicture(const std::string& url) {
  // A name without ".png" in it gets that ending, so "cover" becomes "cover.png". A name that
  // OutsideName refuses gives an empty text, which the caller skips.
  const std::string file = FileUtilities::WebName(url);
  return FileUtilities::OutsideName(file.find(".png") == file.npos ? file + ".png" : file).value_or("");
}

Rect MiddleSquare(const Texture& texture) {
  // For 300 x 200 the side is 200 and the square starts at x = 150 - 100 = 50, y = 0; for 200 x
  // 300 it starts at x = 0, y = 50.
  const int width = texture.width(), height = texture.height(), side = std::min(width, height);
  return {float(width > height ? width / 2 - height / 2 : 0),
          float(width > height ? 0 : height / 2 - width / 2), float(side), float(side)};
}

// The address counts besides the type, so a sound that was fetched as plain bytes is recognized
// too.
bool IsSound(const std::string& url, const ResourceLoaderManager::WWW& www) {
  return www.type() == quillet::WebRequest::WWWType::AudioClip || url.find(".mp3") != url.npos ||
         url.find(".ogg") != url.npos;
}

}  // namespace

// ---- Pictures

void ResourceLoaderManager::DownloadSprite(const std::string& url, SpriteCallback callback, bool keepSize) {
  if (url.empty()) return;
  if (const auto known = sprites_.find(url); known != sprites_.end() && known->second)
    return callback(known->second);
  const auto [waiting, isFirst] = waiting_.try_emplace(url);
  waiting->second.push_back(std::move(callback));
  if (!isFirst) return;
  const auto answer = [this, url](Ref<Sprite> sprite) {
    // The list is taken out before anybody is called. A callback that asks for the same address
    // again then opens a new list instead of changing the one being walked.
    const auto asked = waiting_.extract(url);
    if (!asked) return;
    for (const SpriteCallback& each : asked.mapped()) {
      if (each) each(sprite);
    }
  };
  const auto make = [this, url, keepSize, answer](Ref<Texture> texture) {
    const Ref<Sprite> sprite =
        keepSize ? Sprite::Make(*texture) : Sprite::Make(*texture, MiddleSquare(*texture));
    sprites_[url] = sprite;
    answer(sprite);
  };
  // needRetry must be true although no more rounds are asked for, because only then is the error
  // function called. Without it the waiting list would outlive a failure, and later callers would
  // join it without starting a download.
  DownLoadTexture(
      url, make, [answer] { answer(nullptr); }, true);
}

void ResourceLoaderManager::DownloadSpriteDefault(std::string url, SpriteCallback callback, bool cacheLocal) {
  if (url.empty()) return;
  cacheLocal &= url.starts_with("http");  // the game's own files need no second copy
  // The network address is remembered because `url` may turn into a file address below, while the
  // copy on disk is kept under the network one.
  const std::string address = url;
  bool isOnDisk = false;
  for (const std::string& file : {KeptDownloads::NameOf(address), OlderPicture(address)}) {
    isOnDisk = cacheLocal && !file.empty() && FileUtilities::IsFileExist(file);
    if (!isOnDisk) continue;
    url = "file://" + FileUtilities::GetWritablePath(file);
    break;
  }
  if (const auto known = sprites_.find(url); known != sprites_.end() && known->second)
    return callback(known->second);
  DownLoadTexture(url, [=, this](Ref<Texture> texture) {
    const Ref<Sprite> sprite = Sprite::Make(*texture);
    sprites_[url] = sprite;
    if (cacheLocal && !isOnDisk) {
      // Size and pixels are read here, before the task starts, so the background work needs
      // nothing from the texture itself.
      RunInBackground([=, width = texture->width(), height = texture->height(), pixels = texture->Pixels()] {
        KeptDownloads::Keep(address, EncodePng(width, height, pixels));
      });
    }
    callback(sprite);
  });
}

void ResourceLoaderManager::DownLoadTexture(const std::string& url, TextureCallback callback,
                                            std::function<void()> error, bool needRetry, int maxRetry,
                                            float wait) {
  if (url.empty()) {
    if (error) error();
    return;
  }
  if (const auto known = textures_.find(url); known != textures_.end() && known->second)
    return callback(known->second);
  DownloadFileUtil::Download download{
      .url = url, .type = quillet::WebRequest::WWWType::Texture, .maxRetry = 3, .wait = wait};
  DownloadFileUtil::Instance()->OnDownloadFile(std::move(download), [=, this](std::optional<WWW> www) {
    const Ref<Texture> texture = www && www->error().empty() ? www->texture() : nullptr;
    if (texture) {
      textures_[url] = texture;
      return callback(texture);
    }
    ClearWWW(url);  // what came is no picture: it is asked for again
    // A round is one OnDownloadFile with up to 1 + 3 attempts of its own. With maxRetry 2 there
    // are up to 3 rounds, counting 2, 1, 0, and then the error is reported. Later rounds start
    // without the wait.
    if (needRetry && maxRetry > 0) {
      DownLoadTexture(url, callback, error, true, maxRetry - 1);
      LogInfo("retry: " + std::to_string(maxRetry - 1));
    } else if (needRetry && error) {
      error();
    }
  });
}

// ---- Finished downloads

std::optional<ResourceLoaderManager::WWW> ResourceLoaderManager::GetWWW(const std::string& url) const {
  const auto found = loaders_.find(url);
  // An entry whose request is gone counts as not there.
  return found != loaders_.end() && found->second.webRequest() ? std::optional(found->second) : std::nullopt;
}

void ResourceLoaderManager::AddWWW(const std::string& url, const WWW& www) {
  if (www.error().empty()) loaders_.insert_or_assign(url, www);
}

void ResourceLoaderManager::FreeAudioAndAssetBundle() {
  for (auto loader = loaders_.begin(); loader != loaders_.end();) {
    WWW& www = loader->second;
    if (IsSound(loader->first, www) || www.type() == quillet::WebRequest::WWWType::Assetbundle) {
      if (www.webRequest()) www.Dispose();
      // erase gives the next entry; stepping on from the erased one would not be valid.
      loader = loaders_.erase(loader);
    } else {
      ++loader;
    }
  }
}

void ResourceLoaderManager::DisposeWWW(const std::string& url, WWW www) {
  if (www.webRequest()) {
    const Ref<Texture> texture =
        www.type() == quillet::WebRequest::WWWType::Texture ? www.texture() : nullptr;
    www.Dispose();
    if (texture) DestroyAsset(*texture);
  }
  sprites_.erase(url);
  textures_.erase(url);
  loaders_.erase(url);
}

void ResourceLoaderManager::FreeMemory() {
  while (!loaders_.empty()) {
    // Both are copies on purpose: DisposeWWW erases the entry while it still uses the address, and
    // that erasing is also what ends the loop.
    const auto [url, www] = *loaders_.begin();
    DisposeWWW(url, www);
  }
  // Pictures can outlast their download, for instance after ClearWWW, so the loop doesn't reach
  // them all.
  sprites_.clear();
  textures_.clear();
}

void ResourceLoaderManager::RemoveTexture(const std::string& url) {
  const auto found = textures_.find(url);
  if (found == textures_.end()) return;
  if (found->second) DestroyAsset(*found->second);
  textures_.erase(url);
  // The finished download must go too, or the next request would be answered from it with the
  // texture that was just destroyed.
  loaders_.erase(url);
}
