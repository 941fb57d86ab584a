/*
 * Moves an object about its saved place on game time and puts it back at the end. The constructor
 * saves the named properties, setUp joins the frame clock and a shared list of weak pointers, and
 * each frame calls animate until the time is up. Both onDone and the clear event lead to end(),
 * which restores the values; only onDone then calls the callback.
 */
#include "game/kit/effects/EffectBase.h"

#include "game/kit/effects/Resting.h"

namespace {

std::vector<std::weak_ptr<EffectBase>>& runningEffects() {
  static std::vector<std::weak_ptr<EffectBase>> effects;
  return effects;
}

// The resting value wins over the present one, so an effect begun in mid-move returns to the place
// and not to a passing position. A property without a value counts as 0.
double placeOf(const SceneNode& object, std::string_view property) {
  const auto* const resting = dynamic_cast<const Resting*>(&object);
  const auto place = resting ? resting->atRest(property) : std::nullopt;
  return place ? *place : object.property(property).value_or(0);
}

}  // namespace

EffectBase::EffectBase(const std::shared_ptr<SceneNode>& object,
                       std::initializer_list<std::string_view> properties, double time, Callback<> onComplete)
    : Obj(object), Time(time), _onComplete(std::move(onComplete)) {
  for (const std::string_view name : properties) _saved.push_back({name, placeOf(*object, name)});
}

EffectBase::~EffectBase() {
  // Covers an effect that is dropped before it has ended.
  if (!Done) restore();
}

void EffectBase::setUp() {
  auto& effects = runningEffects();
  std::erase_if(effects, [](const auto& effect) { return effect.expired(); });
  effects.push_back(self(this));
  TimeMan::addEventListener(UpdateEvent::UPDATE, bind(&EffectBase::onFrameUpdate));
}

void EffectBase::setLifetime(TimeMan::Lifetime lifetime) {
  // Taken off first, so that repeated calls never leave two listeners.
  TimeMan::removeEventListener("clear", bind(&EffectBase::end));
  if (!Done && lifetime == TimeMan::Lifetime::Hole)
    TimeMan::addEventListener("clear", bind(&EffectBase::end));
}

void EffectBase::endRunning(const std::type_info& kind, const SceneNode& object) {
  // Walks a copy, because onDone erases from the list itself.
  for (const auto& entry : std::vector(runningEffects())) {
    const auto effect = entry.lock();
    if (!effect || effect->Obj.lock().get() != &object) continue;
    const EffectBase& running = *effect;
    if (typeid(running) == kind) effect->onDone();
  }
}

void EffectBase::onFrameUpdate(UpdateEvent& event) {
  const auto object = Obj.lock();
  _elapsedSeconds += event.UpdateIdealDelta;
  // The frame that reaches Time ends the effect without another animate. FOREVER is infinity,
  // which the sum never reaches.
  if (!object || _elapsedSeconds >= Time) return onDone();
  animate(*object, event.UpdateIdealDelta);
}

void EffectBase::onDone() {
  if (Done) return;
  const auto keepAlive = shared_from_this();
  end();
  _onComplete();
}

void EffectBase::end() {
  if (Done) return;
  // Taking off the listeners may drop the last reference, and the members are still needed below.
  const auto keepAlive = shared_from_this();
  TimeMan::removeEventListener("clear", bind(&EffectBase::end));
  TimeMan::removeEventListener(UpdateEvent::UPDATE, bind(&EffectBase::onFrameUpdate));
  std::erase_if(runningEffects(), [&](const auto& effect) { return effect.lock() == keepAlive; });
  restore();
  Done = true;
  ended();
}

void EffectBase::restore() {
  const auto object = Obj.lock();
  if (!object) return;
  for (const Saved& saved : _saved) object->setProperty(saved.name, saved.value);
}

// Counts from the saved value, not the present one, so frames don't add up: 10 saved and a
// distance of 4 give 14 however often it is called.
void EffectBase::setFromStart(SceneNode& object, std::size_t property, double distance) const {
  object.setProperty(_saved[property].name, _saved[property].value + distance);
}
