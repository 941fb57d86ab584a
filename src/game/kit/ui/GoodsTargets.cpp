/*
 * Gives access to one shared instance, built at first use.
 */
#include "game/kit/ui/GoodsTargets.h"

GoodsTargets& GoodsTargets::the() {
  static GoodsTargets targets;
  return targets;
}
