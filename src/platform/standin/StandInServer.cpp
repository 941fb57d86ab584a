#include "platform/standin/StandInServer.h"

#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Http.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

// Lives for as long as its time limit runs.
class Question : public Object {
 public:
  explicit Question(const Callback<const ValueMap*>& onAnswer) : _onAnswer(onAnswer.weak()) {}

  void send(const HttpRequest& request) {
    constexpr double LimitMs = 5000;
    _limit = Timer::once(LimitMs, bind(&Question::end));
    _loader->form = HttpLoader::Form::Text;
    for (const char* outcome : {"complete", "ioError", "securityError"}) {
      _loader->addEventListener(outcome, bind(&Question::end));
    }
    _loader->load(request);
  }

 private:
  void end() {
    if (const auto limit = _limit.lock()) limit->stop();
    _loader->close();
    const auto json = parseJson(_loader->text);
    if (!json || !json->is_object()) return _onAnswer(nullptr);
    const Value answer = valueFromJson(*json);
    _onAnswer(&answer.map());
  }

  Callback<const ValueMap*> _onAnswer;
  const std::shared_ptr<HttpLoader> _loader = Platform::the().http->createLoader();
  std::weak_ptr<Timer> _limit;
};

}  // namespace

void StandInServer::ask(const std::string& path, const ValueMap& question,
                        const Callback<const ValueMap*>& onAnswer) const {
  make<Question>(onAnswer)->send({.url = addressOf(path),
                                  .method = HttpRequest::Method::Post,
                                  .contentType = "application/json",
                                  .body = jsonText(jsonFromValue(question))});
}
