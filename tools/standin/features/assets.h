#pragma once

#include <map>
#include <string>

namespace standin {

class Server;

// Puts a file on the asset server. `list` also names it in the settings, so that the game downloads it.
void serveFile(Server& server, const std::string& name, std::string content);
void listFile(Server& server, const std::string& name, std::string content, bool isRequired = false);

// A ZIP archive of these entries, by name; always the same bytes for the same entries.
using Entries = std::map<std::string, std::string>;
std::string zipOf(const Entries& entries);
Entries entriesOfFolder(const std::string& folder);  // with all below it

}  // namespace standin
