#pragma once

#include <string>

// Web addresses, read as the HTTP client reads them. What is no http or https address gives an empty text.

// Scheme, host and port: "https://example.org:443". Pages of one origin belong to one owner.
std::string originOf(const std::string& url);
// Where a link on the page at `base` leads.
std::string resolveUrl(const std::string& base, const std::string& link);
