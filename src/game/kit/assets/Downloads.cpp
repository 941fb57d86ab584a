/*
 * Fetches files from the server, checks them, stores them and keeps a record of each in the
 * player's local data. load() leads through onArrived() and inspect(), which works in the
 * background, to keep(), which unpacks a course pack or caches any other file and only then writes
 * the record. A record lists the stored files with their sizes; shouldDownload() compares these
 * with the disk, and getData() checks the hash again on reading. init() should come before the
 * rest, as it drops entries that can't be read as records.
 */
#include "game/kit/assets/Downloads.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ValueConversion.h"
#include "game/core/shell/GameNews.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/Unpack.h"
#include "net/RestHelper.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/LowerCase.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Json.h"
#include "platform/data/Md5.h"

namespace {

using Asset = Downloads::Asset;

constexpr double BetweenArchivesMs = 10;
constexpr int MostWrongArrivals = 3;  // then the server has it wrong: more would only cost the player's data

// A reference into the stored data: what is changed through it is changed there.
ValueMap& recordsByName() {
  return LocalStorage::GameData()["Assets"].makeMap();
}

Asset recordOf(const std::string& name) {
  // Read as const, since the other operator[], with which records are added, could leave an empty
  // entry for an unknown name. Null when there is no record.
  return std::as_const(recordsByName())[name].record<DownloadedAsset>();
}

// Runs `job` beside the game, and hands what it gives to `use`.
template <class Job, class Use>
void inBackground(Job job, Use use) {
  // Shared by both closures, so it lives until `use` has run. It is passed on as a changeable
  // value, which lets onArrived() move the content out instead of copying it. Jobs get their own
  // copies or moved data, so they share nothing with the running game.
  const auto result = std::make_shared<decltype(job())>();
  Platform::the().work->post([result, job = std::move(job)]() mutable { *result = job(); },
                             [result, use] { use(*result); });
}

// Gives the files that were in it, or none when it can't be unpacked.
void unzip(Bytes archive, const Callback<const ValueMap*>& done) {
  inBackground([archive = std::move(archive),
                files = Platform::the().files]() mutable { return unpack(std::move(archive), *files); },
               [done](const Unpacked& unpacked) {
                 const bool isUnpacked = unpacked.problem.empty();
                 if (!isUnpacked) Console::error("unable to unzip: " + unpacked.problem);
                 // The news goes out before done(), thus before keep() has written the record:
                 // listeners can't count on finding it.
                 if (isUnpacked && !unpacked.description.empty())
                   GameNews::courseThere.tell(unpacked.description);
                 done(isUnpacked ? &unpacked.files : nullptr);
               });
}

// What a hotel's network or a server in trouble sends in place of any file.
bool isWebPage(const Bytes& content) {
  constexpr std::size_t Opening = 256;
  std::string text = lowerCase(toText(std::span(content).first(std::min(content.size(), Opening))));
  // With nothing but white space the search gives npos, and the whole text is erased, which counts
  // as no web page.
  text.erase(0, text.find_first_not_of(" \t\r\n"));
  return text.starts_with("<!doctype html") || text.starts_with("<html");
}

struct Arrival {
  Bytes content;
  std::string digest;
  std::string problem;  // empty: it is the file that was asked for
};

// The hash is compared only if the asset names one; the other two checks run in either case and
// catch what can be told without it. The digest is always worked out, because keep() may store it.
// The content is moved last, as every check reads it.
Arrival inspect(const DownloadedAsset& asset, Bytes content) {
  Arrival arrival{.digest = md5Hex(content)};
  if (!asset.hash.empty() && asset.hash != arrival.digest) {
    arrival.problem = "hash error";
  } else if (isWebPage(content) && !asset.filename.ends_with(".html")) {
    arrival.problem = "a web page in place of";
  } else if (asset.filename.ends_with(".json") && !parseJson(toText(content))) {
    arrival.problem = "no JSON in";
  }
  arrival.content = std::move(content);
  return arrival;
}

void takeEffect(const std::string& name, const Bytes& content) {
  try {
    if (name == GameSettings::StringsFile) LocalizedStrings::addStrings(content);
    if (name == GameSettings::HoleDataFile) GameSettings::readHoleData(&content);
  } catch (...) {
    // A file that can't be used is reported, and storing it goes on.
    Console::errorInCatch("cannot use " + name);
  }
}

// Two downloads may hold a file of the same name. Who has stored it last answers for it alone: else they
// would miss it, and replace each other's, in turn.
void takeFromRecords(const std::string& file) {
  for (const Asset& asset : Downloads::records()) asset->files.erase(file);
}

// An archive is unpacked after files have come that are newer than its own: those it has replaced count as
// lost, and are fetched again.
ValueMap withoutFilesOfOthers(ValueMap files, const Asset& archive) {
  for (const Asset& other : Downloads::records()) {
    // Compares pointers, so `archive` has to be the stored record itself; with a copy, its own
    // files would be struck out as well. If it held a, b and c and another record lists b, then a
    // and c are left.
    if (other == archive) continue;
    for (const auto& [file, size] : other->files) files.erase(file);
  }
  return files;
}

// Stores a checked arrival and reports whether that worked. Only then is the record written, so
// after a failure the former one stays. A course pack is unpacked straight from memory, and its
// archive is not cached.
void keep(const Asset& asset, Arrival& arrival, const Callback<bool>& done) {
  const std::string& name = asset->filename;
  const auto record = std::make_shared<DownloadedAsset>(*asset);
  const bool isVerifiedOnRead = name.ends_with(".json") || name.ends_with(".xml");
  // Only these two kinds keep a digest, the one worked out on arrival, even if the asset came
  // without a hash. For others the hash is left empty, and getData() accepts them without
  // comparing.
  record->hash = isVerifiedOnRead ? arrival.digest : "";
  const Callback<const ValueMap*> onStored = [record, done](const ValueMap* files) {
    if (files) {
      // Has to happen before the new record is entered, or it would lose its own files here too.
      for (const auto& [file, size] : *files) takeFromRecords(file);
      record->files = *files;
      recordsByName()[record->filename] = record;
      LocalStorage::update();
    }
    done(files != nullptr);
  };
  if (asset->isCoursePack()) return unzip(std::move(arrival.content), onStored);
  // Before cacheAsset(), which takes the content away.
  takeEffect(name, arrival.content);
  ValueMap file;
  file[name] = arrival.content.size();
  GameAssets::cacheAsset(name, std::move(arrival.content),
                         [file, onStored](bool isStored) { onStored(isStored ? &file : nullptr); });
}

void onArrived(const Asset& asset, Bytes content, const Callback<bool>& whenKept) {
  const auto done = [asset, whenKept](bool isKept) {
    // True means settled, not stored: an asset that fails three times reports false, false, true,
    // so that the caller can stop asking. A failure to store counts like a wrong file. The count
    // lives in the asset, so it carries on only if the same object is loaded again.
    whenKept(isKept || ++asset->wrongArrivals == MostWrongArrivals);
  };
  // The job gets a copy of the asset, because wrongArrivals may change in the original meanwhile.
  auto check = [wanted = *asset, content = std::move(content)]() mutable {
    return inspect(wanted, std::move(content));
  };
  inBackground(std::move(check), [asset, done](Arrival& arrival) {
    if (arrival.problem.empty()) return keep(asset, arrival, done);
    Console::error(arrival.problem + " " + asset->filename);
    done(false);
  });
}

// Takes the names from the back, one archive at a time, and calls itself through a timer, which
// leaves the game time between two archives and keeps the calls from nesting. An archive that
// can't be read is passed over; done() is called at the end in any case.
void unzipInTurn(std::vector<std::string> names, const Callback<>& done) {
  if (names.empty()) return done();
  const std::string name = names.back();
  names.pop_back();
  const auto goOn = [names, done] {
    Timer::once(BetweenArchivesMs, [names, done] { unzipInTurn(names, done); });
  };
  GameAssets::getBinaryAsset(name, [name, goOn](const Bytes* archive) {
    if (!archive) return goOn();
    Console::info("unzipping file " + name);
    unzip(*archive, [name, goOn](const ValueMap* files) {
      // Looked up only now, since the record may have been replaced or deleted during the
      // unpacking.
      const Asset asset = recordOf(name);
      if (files && asset) asset->files = withoutFilesOfOthers(*files, asset);
      // After success only the archive goes, and the record stays to answer for the files. After a
      // failure the record goes too, so shouldDownload() asks for the archive again.
      files ? GameAssets::deleteCachedAsset(name) : Downloads::deleteAsset(name);
      goOn();
    });
  });
}

// A file may have been lost or cut since.
bool isWhole(const DownloadedAsset& stored) {
  // An empty list counts as whole: a record whose files have all passed to newer downloads is not
  // fetched again for that.
  return std::all_of(stored.files.begin(), stored.files.end(), [](const auto& file) {
    return Platform::the().files->size(Files::Root::Storage, file.key) == file.value.number();
  });
}

}  // namespace

void Downloads::init() {
  ValueMap sound;
  for (const auto& [name, entry] : recordsByName()) {
    if (entry.record<DownloadedAsset>()) sound.append(name, entry);
  }
  recordsByName() = std::move(sound);
}

// The list is separate from the stored map, so callers may add or erase entries while they go
// through it.
std::vector<Asset> Downloads::records() {
  std::vector<Asset> assets;
  for (const auto& [name, entry] : recordsByName()) {
    if (const Asset asset = entry.record<DownloadedAsset>()) assets.push_back(asset);
  }
  return assets;
}

bool Downloads::shouldDownload(const DownloadedAsset& asset) {
  const Asset stored = recordOf(asset.filename);
  return !stored || !stored->isSameFile(asset) || !isWhole(*stored);
}

// done(true) means that asking again is pointless: the file is kept, missing on the server, or has
// come wrong for the third time. done(false) leaves room for another try.
void Downloads::load(const Asset& asset, const Callback<bool>& done) {
  // Through a timer, so that a failure known at once doesn't call done() before load() has
  // returned.
  const auto fail = [done](bool isSettled) { Timer::once(0, [=] { done(isSettled); }); };
  if (asset->source == DownloadedAsset::SOURCE_LEANPLUM) {
    return loadCampaignFile(asset->sourceURL, [=](const Bytes* content) {
      // Copied, as the content is only lent here; the answer to a plain request can be moved.
      content ? onArrived(asset, *content, done) : fail(false);
    });
  }
  const auto onAnswer = [=](Bytes* body, const NetError* error) {
    body ? onArrived(asset, std::move(*body), done) : fail(error->isMissingFile());
  };
  RestHelper::get(asset->sourceURL, onAnswer, RestHelper::NoTimeout);
}

// Gives the content, or null if it is unknown, unreadable or changed since it was stored. In the
// last two cases the record is deleted as well, so the file will be downloaded anew. The pointer
// is good only during the call of done().
void Downloads::getData(const std::string& name, const Callback<const Bytes*>& done) {
  const Asset asset = recordOf(name);
  if (!asset) return done(nullptr);
  const auto reject = [name, done] {
    Console::error("hash error " + name);
    deleteAsset(name);
    done(nullptr);
  };
  GameAssets::getBinaryAsset(name, [asset, reject, done](const Bytes* content) {
    if (!content) return reject();
    inBackground(
        [content = *content]() mutable {
          return Arrival{content, md5Hex(content)};
        },
        [asset, reject, done](const Arrival& read) {
          asset->hash.empty() || asset->hash == read.digest ? done(&read.content) : reject();
        });
  });
}

void Downloads::deleteAsset(const std::string& name) {
  recordsByName().erase(name);
  // Archives that contained this file stop listing it; otherwise isWhole() would find them
  // damaged.
  takeFromRecords(name);
  GameAssets::deleteCachedAsset(name);
}

void Downloads::deleteAssets(const Value& names) {
  for (const Value& name : names.list()) deleteAsset(textOf(name));
}

void Downloads::unzipDownloadedFiles(const Callback<>& done, bool coursePacksOnly) {
  std::vector<std::string> names;
  for (const Asset& asset : records()) {
    const bool isMeant = coursePacksOnly ? asset->isCoursePack() : asset->filename.ends_with(".zip");
    // Archives unpacked earlier still have a record but no file, and are left out.
    if (isMeant && GameAssets::fileExists(asset->filename)) names.push_back(asset->filename);
  }
  Timer::once(BetweenArchivesMs, [names, done] { unzipInTurn(names, done); });
}

void Downloads::buildDownloadedCourses() {
  for (const Asset& asset : records()) {
    if (!asset->isCoursePack()) continue;
    const std::string description =
        "courses/" + asset->filename.substr(0, asset->filename.rfind('.')) + ".json";
    if (GameAssets::fileExists(description)) GameNews::courseThere.tell(description);
  }
}
