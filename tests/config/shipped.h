/*
 * Gives a test a game whose content folder it fills itself. Ship writes plain files and
 * ShipEnciphered encrypts them with a fixed pass phrase; Start writes that phrase into the
 * settings and makes the app on the folder. Each test has a folder of its own, deleted after the
 * app is gone.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <memory>

#include "base/files/encryption.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"

// A game that ships with the files of a test.
class Shipped : public testing::Test {
 protected:
  static constexpr const char* kPassPhrase = "a phrase of this test";

  ~Shipped() override {
    app_ = nullptr;
    engine::DeleteFolder(folder_);
  }
  void Ship(const std::string& name, std::string_view text) { engine::WriteFile(folder_ + "/" + name, text); }
  void ShipEnciphered(const std::string& name, std::string_view text) {
    Ship(name + ".txt", Encryption::Encrypt(text, kPassPhrase));
  }
  // Starts it, with more settings than the pass phrase: R"("name": "value")".
  engine::TestApp& Start(const std::string& settings = "") {
    Ship("config/settings.json", R"({"ENCRYPTION_KEY": ")" + std::string(kPassPhrase) + "\"" +
                                     (settings.empty() ? "" : ", ") + settings + "}");
    // The old app goes first, because the assignment below would otherwise build the new one while
    // the old one is still alive.
    app_ = nullptr;
    app_ = std::make_unique<engine::TestApp>(engine::TestApp::Options{.contentFolder = folder_});
    return *app_;
  }

 private:
  std::string folder_ = [] {
    // mkdtemp replaces the six X in place and makes the folder, so it needs a writable string that
    // ends in them.
    std::string name = testing::TempDir() + "shipped-XXXXXX";
    return std::string(mkdtemp(name.data()));
  }();
  std::unique_ptr<engine::TestApp> app_;
};
