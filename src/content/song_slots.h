/*
 * Names content slots by fixed identifiers, kept as text in one static constexpr declaration. The
 * members are compile-time constants of the type, so they are read without an object and need no
 * definition in a source file. The suffix of a name tells apart groups that repeat the same base
 * name.
 */
#pragma once

// Where a song's files lie at the content service.
struct SongSlots {
  // The type is shared by the whole list, but the star belongs to a single name: a new entry needs
  // its own, or it would be a plain char.
  static constexpr const char *BGM_SlotID = "bcf4bf01-4569-4fa6-8c1e-5a0c1b143b50",
                              *LEVELDATA_SlotID = "a1f35c00-b68c-4739-996d-5aa88ceb10d6",
                              *PREVIEW_BGM_SlotID = "0a602f0b-d254-4c04-a429-b86312c86215",
                              *BGM_SlotID_Test = "e601cfb9-1b80-4b68-b8b7-bc432d12fd20",
                              *LEVELDATA_SlotID_Test = "69e86f08-6a52-4316-a209-52ce71320457",
                              *PREVIEW_BGM_SlotID_Test = "be8e45e7-207d-4906-b273-70fe9cdbc091",
                              *BGM_SlotID_KVB = "c84beec6-e66e-4ec0-9d72-af7554a75d9b",
                              *LEVELDATA_SlotID_KVB = "b261d554-88cc-4421-9463-dec5c262c07d",
                              *PREVIEW_BGM_SlotID_KVB = "c2f8a0ea-96a1-4b1c-84a0-5e812d97b771",
                              *SONG_IMG_SlotID_KVB = "82fa2f2d-020e-4b6c-94d0-16ed80d8cb93",
                              *ARTIST_IMG_SlotID_KVB = "1b2a8940-0745-4cb9-9bef-240f11d10054",
                              *SONG_CARD_BG_SlotID_ZQ = "f3e15c7f-f4d7-4172-ad9b-e3457eb93d1d";
};
