/*
 * Checks the data formats on fixed input: binary numbers in both byte orders, MD5, form encoding,
 * JSON, XML and zip archives. Malformed input has to come back as a failed result, or, in form
 * decoding, as text left as it was. The zip tests build their archives in memory with libzip
 * through one helper and hand the bytes to the reader, so they need no file on disk.
 */
#include <gtest/gtest.h>
#include <zip.h>

#include "platform/data/ByteArray.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Json.h"
#include "platform/data/Md5.h"
#include "platform/data/Xml.h"
#include "platform/data/Zip.h"

namespace {

TEST(ByteArray, WritesAndReadsBothOrders) {
  for (const ByteOrder order : {ByteOrder::BigEndian, ByteOrder::LittleEndian}) {
    Bytes bytes;
    ByteWriter writer(bytes, order);
    writer.uint16(0x1234);
    writer.int32(-400);
    writer.int64(1700000000000);
    writer.float32(0.5f);
    writer.float64(-1e100);
    writer.text("é");
    // 0x1234 is written as 12 34 in big-endian order and as 34 12 in little-endian, so the first
    // byte alone shows which order was used.
    EXPECT_EQ(bytes[0], order == ByteOrder::BigEndian ? 0x12 : 0x34);

    ByteReader reader(bytes, order);
    EXPECT_EQ(reader.uint16(), 0x1234);
    EXPECT_EQ(reader.int32(), -400);
    EXPECT_EQ(reader.int64(), 1700000000000);
    EXPECT_EQ(reader.float32(), 0.5f);
    EXPECT_EQ(reader.float64(), -1e100);
    // A four-byte read over the two UTF-8 bytes of "é" gives 0, marks the reader as failed and
    // consumes nothing, so left() still says 2.
    EXPECT_EQ(reader.uint32(), 0u);  // two bytes are left
    EXPECT_TRUE(reader.failed());
    EXPECT_EQ(reader.left(), 2u);
  }
}

TEST(Md5, MatchesThePublishedDigests) {
  EXPECT_EQ(md5Hex({}), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(md5Hex(toBytes("message digest")), "f96b697d7cb7938d525a2f31aaf161d0");
}

TEST(FormEncoding, DecodesWhatIsMalformed) {
  // Only %41 is a full escape. What isn't followed by two hex digits stays as written, also a % at
  // the very end.
  EXPECT_EQ(percentDecode("%41%zz%4%"), "A%zz%4%");
  // Only the first = splits a pair, so "a=b=c" gives a the value "b=c". The empty piece in && is
  // dropped, while a missing value or name becomes empty text.
  EXPECT_EQ(formDecode("a=b=c&&d&=e&f=%C3%A9+x"),
            (FormFields{{"a", "b=c"}, {"d", ""}, {"", "e"}, {"f", "é x"}}));
}

TEST(Json, RefusesWhatNobodyCouldWalkThrough) {
  EXPECT_FALSE(parseJson("{\"a\":"));
  EXPECT_FALSE(parseJson(""));
  // A million nested arrays must be refused instead of using up the stack. The brackets in the
  // next line are inside a string, around an escaped quote, and must not count as depth.
  EXPECT_FALSE(parseJson(std::string(1'000'000, '[')));
  EXPECT_TRUE(parseJson("\"" + std::string(1000, '[') + "\\\"" + std::string(1000, '{') + "\""));
  EXPECT_EQ(jsonText(*parseJson("{\"z\":1,\"a\":2}")), "{\"z\":1,\"a\":2}");
  // 0xFF can't occur in UTF-8, so it is replaced by U+FFFD, whose bytes are EF BF BD.
  EXPECT_EQ(jsonText(Json("\xFF")), "\"\xEF\xBF\xBD\"");
}

TEST(Xml, ReadsByName) {
  const auto document = parseXml("<a><b x='1.5'/><b x='2'/></a>");
  ASSERT_TRUE(document);
  EXPECT_EQ(document->child("a").child("b").attribute("x").as_double(), 1.5);
  // There is no c, yet the chain can be walked to its end: missing nodes are empty and the
  // fallback comes back.
  EXPECT_EQ(document->child("a").child("c").attribute("x").as_double(-1), -1);
  EXPECT_FALSE(parseXml("<a><b></a>"));
}

struct Entry {
  std::string name, content;
};

Bytes archive(const std::vector<Entry>& entries) {
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  // The archive takes over one reference and gives it up in zip_close. This second one keeps the
  // written bytes readable until zip_source_free.
  zip_source_keep(target);
  zip_t* zip = zip_open_from_source(target, ZIP_CREATE, nullptr);
  for (const Entry& entry : entries) {
    if (entry.name.ends_with('/')) {
      zip_dir_add(zip, entry.name.c_str(), 0);
      continue;
    }
    // The last 0 leaves the buffer with its owner. libzip reads it only in zip_close, so the
    // entries must live until then.
    zip_source_t* content = zip_source_buffer(zip, entry.content.data(), entry.content.size(), 0);
    zip_file_add(zip, entry.name.c_str(), content, 0);
  }
  zip_close(zip);
  zip_source_open(target);
  zip_stat_t facts;
  zip_source_stat(target, &facts);
  Bytes bytes(facts.size);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  zip_source_free(target);
  return bytes;
}

TEST(Zip, ReadsEntriesInAnyOrderWithinLimits) {
  const std::string bomb(ZipReader::MaxEntryBytes + 1, '\0');
  const auto zip = ZipReader::open(archive({{"courses/", ""}, {"courses/7.json", "{}"}, {"bomb", bomb}}));
  ASSERT_TRUE(zip);
  ASSERT_EQ(zip->count(), 3);
  // The entry that is one byte too large is read first, so its failure must not spoil the reads
  // after it. A folder reads as empty bytes, which is not a failure; an index outside 0 to 2 is
  // one.
  EXPECT_FALSE(zip->read(2));
  EXPECT_EQ(zip->name(1), "courses/7.json");
  EXPECT_EQ(zip->read(1), toBytes("{}"));
  EXPECT_EQ(zip->read(0), Bytes());
  EXPECT_FALSE(zip->read(3));
  EXPECT_FALSE(zip->read(-1));
}

TEST(Zip, SurvivesEveryChangedByte) {
  const std::string content(500, 'a');
  const Bytes good = archive({{"one", content}, {"two", "b"}});
  for (std::size_t at = 0; at < good.size(); ++at) {
    Bytes bad = good;
    bad[at] ^= 0xFF;
    const auto zip = ZipReader::open(bad);
    for (int i = 0; zip && i < zip->count(); ++i) {
      const auto read = zip->read(i);
      if (!read || zip->name(i) != "one") continue;
      // Damage may make opening or reading fail, but wrong content must not get through: an entry
      // still named "one" has its 500 letters or nothing.
      EXPECT_TRUE(read->empty() || *read == toBytes(content)) << at;
    }
  }
  EXPECT_FALSE(ZipReader::open(toBytes("no archive")));
  EXPECT_FALSE(ZipReader::open({}));
}

}  // namespace
