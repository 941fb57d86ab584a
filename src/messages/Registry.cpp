/*
 * Maps message types to the ids they travel under, and makes text of messages. The table of types
 * is built on first use from the descriptors that protobuf generates, so a new field in
 * messages::Protocol is known here without a change. `idOf` and `create` read that table in
 * opposite directions. `describe` masks a copy by walking its fields through reflection, and the
 * caller's message stays as it is.
 */
#include "messages/Registry.h"

#include <google/protobuf/util/json_util.h>

#include <map>
#include <set>

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Fields that never appear in a log.
const std::set<std::string>& secretFields() {
  // Matched by field name alone, at whatever depth and in whatever message, so a harmless field
  // called `data` is masked as well. A new secret field has to be added here by its exact schema
  // name.
  static const std::set<std::string> names = {
      "auth_key", "access_token", "email",       "session_id", "session_key", "signature", "token",    "data",
      "fbuid",    "user_id",      "old_rave_id", "checksum1",  "checksum2",   "checksum3", "checksum4"};
  return names;
}

const std::map<int, const Descriptor*>& typesById() {
  static const std::map<int, const Descriptor*> types = [] {
    std::map<int, const Descriptor*> byId = {{1, messages::SignIn::descriptor()},
                                             {2, messages::SignInReply::descriptor()},
                                             {3, messages::ErrorReply::descriptor()},
                                             {4, messages::Keepalive::descriptor()},
                                             {5, messages::ClearNotification::descriptor()}};
    const Descriptor* protocol = messages::Protocol::descriptor();
    for (int i = 0; i < protocol->field_count(); ++i) {
      // Assignment lets a protocol field win over a session message of the same number, so the
      // numbers 1 to 5 have to stay free in the schema.
      byId[protocol->field(i)->number()] = protocol->field(i)->message_type();
    }
    return byId;
  }();
  return types;
}

void maskSecrets(Message& message) {
  const auto* reflection = message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  // Lists just the fields that are set, so a secret that was never filled in doesn't show up as
  // masked.
  reflection->ListFields(message, &fields);
  for (const FieldDescriptor* field : fields) {
    if (secretFields().contains(field->name())) {
      reflection->ClearField(&message, field);
      // A single string or bytes field leaves *** behind, which tells the reader that it was
      // there. Numbers, lists and nested records with a secret name vanish altogether.
      if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING && !field->is_repeated()) {
        reflection->SetString(&message, field, "***");
      }
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
      const int count = field->is_repeated() ? reflection->FieldSize(message, field) : 1;
      for (int i = 0; i < count; ++i) {
        maskSecrets(*(field->is_repeated() ? reflection->MutableRepeatedMessage(&message, field, i)
                                           : reflection->MutableMessage(&message, field)));
      }
    }
  }
}

}  // namespace

int MessageRegistry::idOf(const Message& message) {
  for (const auto& [id, type] : typesById()) {
    // Comparing pointers is enough, because generated types have one descriptor each. A type used
    // by several protocol fields gets the lowest of their numbers.
    if (type == message.GetDescriptor()) return id;
  }
  return 0;
}

std::unique_ptr<Message> MessageRegistry::create(int id) {
  const auto found = typesById().find(id);
  if (found == typesById().end()) return nullptr;
  const Message* prototype =
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(found->second);
  // The prototype belongs to the factory; the caller owns the new message.
  return std::unique_ptr<Message>(prototype->New());
}

std::string MessageRegistry::describe(const Message& message) {
  const std::unique_ptr<Message> masked(message.New());
  masked->CopyFrom(message);
  maskSecrets(*masked);
  return message.GetDescriptor()->name() + " {" + masked->ShortDebugString() + "}";
}

std::string MessageRegistry::toJson(const Message& message) {
  google::protobuf::util::JsonPrintOptions options;
  // Keeps `auth_key` from becoming `authKey`. Nothing is masked here, unlike in `describe`.
  options.preserve_proto_field_names = true;
  std::string json;
  (void)google::protobuf::util::MessageToJsonString(message, &json, options);
  return json;
}
