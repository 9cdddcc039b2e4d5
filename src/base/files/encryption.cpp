/*
 * Enciphers and deciphers text with a pass phrase, and reads the game's key material from the
 * GameKey template. The two parts don't call each other; callers bring the phrase themselves.
 */
#include "base/files/encryption.h"

#include "base/files/game_key.h"
#include "engine/data/crypto.h"
#include "engine/data/describe.h"
#include "engine/files/settings.h"
#include "engine/scene/scenes.h"

DESCRIBE(GameKey) {
  field("midiKey", &GameKey::midiKey);
  field("midiSalt", &GameKey::midiSalt);
  field("onsetKey", &GameKey::onsetKey);
}

namespace {

// Shorter phrases are filled up with zero bytes: "abc" becomes three letters and 13 zeros, as AES
// needs exactly 16.
std::string KeyOf(std::string_view passPhrase) {
  std::string key(passPhrase.substr(0, 16));
  key.resize(16);
  return key;
}

// A template that doesn't load, or has no GameKey at its root, gives "" instead of an error.
std::string KeyMaterial(std::string GameKey::*member) {
  const Ref<Template> resource = LoadResource<Template>("GameKey");
  const GameKey* key = resource ? resource->root().Get<GameKey>() : nullptr;
  return key ? SettingOr(key->*member) : "";
}

}  // namespace

std::string Encryption::Encrypt(std::string_view text, std::string_view passPhrase) {
  const std::string key = KeyOf(passPhrase);
  return ToBase64(EncryptAes(text, key, key));
}

std::string Encryption::Decrypt(std::string_view text, std::string_view passPhrase) {
  const std::string key = KeyOf(passPhrase);
  const auto cipher = FromBase64(text);
  // An empty `cipher` skips the deciphering, and the log line below uses it to tell bad Base64
  // from a failed decryption.
  const auto plain = cipher ? DecryptAes(*cipher, key, key) : std::nullopt;
  if (plain) return *plain;
  LogError(std::string("Decode Exception: ") + (cipher ? "wrong key or damaged text" : "not a Base64 text"));
  return std::string(text);
}

std::string GlobalKey::GetMidiKey() {
  return KeyMaterial(&GameKey::midiKey);
}

std::string GlobalKey::GetMidiSalt() {
  return FromHex(KeyMaterial(&GameKey::midiSalt)).value_or("");
}

std::string GlobalKey::GetOnsetKey() {
  return KeyMaterial(&GameKey::onsetKey);
}
