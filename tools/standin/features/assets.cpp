// The asset server: the online check, and files for the game to download. What lies in offers/downloads is
// listed in the settings: a file as it is, a folder "course_7" as the pack "course_7.zip".

#include "standin/features/assets.h"

#include <zip.h>

#include <filesystem>

#include "platform/data/ByteArray.h"
#include "platform/data/Md5.h"
#include "standin/Content.h"
#include "standin/Features.h"
#include "standin/Server.h"

namespace standin {

namespace fs = std::filesystem;

// The handler runs long after this call, so it holds its own copies of path and content. It also
// compares the whole path, and a request that reaches it under another path gets 404.
void serveFile(Server& server, const std::string& name, std::string content) {
  const std::string path = Server::AssetsPath + name;
  server.route(path, [path, content = std::move(content)](const Request& request) {
    return request.path == path ? Response{.body = content} : Response{.status = 404};
  });
}

// The digest of the content doubles as its version, so changed content is listed as a new version
// and unchanged content keeps the old one.
void listFile(Server& server, const std::string& name, std::string content, bool isRequired) {
  const std::string digest = md5Hex(toBytes(content));
  const Json entry = {{"filename", name}, {"version", digest}, {"md5", digest}, {"required", isRequired}};
  Json& listed = server.settings["assets"];
  // A name is listed once: the older entry goes, and the new one takes its place at the end.
  const auto older =
      std::find_if(listed.begin(), listed.end(), [&](Json& file) { return file["filename"] == name; });
  if (older != listed.end()) listed.erase(older);
  listed.push_back(entry);
  serveFile(server, name, std::move(content));
}

std::string zipOf(const Entries& entries) {
  constexpr time_t FixedTime = 1767225600;
  zip_source_t* buffer = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  // Closing the archive gives up its reference to the buffer. This second one keeps the buffer
  // readable until it is freed below.
  zip_source_keep(buffer);
  zip_t* archive = zip_open_from_source(buffer, ZIP_TRUNCATE, nullptr);
  for (const auto& [name, content] : entries) {
    // The zero leaves the data with the caller: it is neither copied nor freed, so the entries
    // must stay unchanged until zip_close has read them.
    zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
    const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // Without a fixed time the archive would carry the current one, and listFile would get a new
    // digest for an unchanged folder.
    zip_file_set_mtime(archive, static_cast<zip_uint64_t>(index), FixedTime, 0);
  }
  zip_close(archive);

  zip_stat_t facts{};
  zip_source_stat(buffer, &facts);
  std::string bytes(facts.size, '\0');
  zip_source_open(buffer);
  zip_source_read(buffer, bytes.data(), bytes.size());
  zip_source_close(buffer);
  zip_source_free(buffer);
  return bytes;
}

// Names are relative to the folder and keep their subfolders, as in "maps/a.json". Folders are not
// entries themselves, so an empty one leaves no trace.
Entries entriesOfFolder(const std::string& folder) {
  Entries entries;
  for (const auto& file : fs::recursive_directory_iterator(folder)) {
    if (file.is_regular_file()) entries[file.path().lexically_relative(folder)] = contentOf(file.path());
  }
  return entries;
}

void addAssets(Server& server) {
  serveFile(server, "netcheck", "The stand-in is here.");
  std::error_code none;
  // With an error code instead of an exception, a missing folder simply gives no files.
  for (const auto& entry : fs::directory_iterator(Server::offersFolder() + "/downloads", none)) {
    const std::string name = entry.path().filename();
    if (entry.is_directory()) {
      listFile(server, name + ".zip", zipOf(entriesOfFolder(entry.path())));
    } else {
      listFile(server, name, contentOf(entry.path()));
    }
  }
}

}  // namespace standin
