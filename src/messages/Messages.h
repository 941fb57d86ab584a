#pragma once

#include "messages/messages.pb.h"

// The protocol's records under a short name: messages::GameEnd.
namespace messages = tav::studios::kestrinvellix::messages;
