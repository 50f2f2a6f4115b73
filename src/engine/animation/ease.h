#pragma once

namespace engine {

// How a value gets from one key to the next. In, Out and InOut are quadratic.
enum class Ease { Linear, Step, In, Out, InOut, OutBack, InBack, OutBounce, OutElastic };

// How far the value has come after a share of the time, 0 to 1 each; some overshoot on the way.
float Eased(Ease ease, float share);

}  // namespace engine
