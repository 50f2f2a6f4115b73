#pragma once

// What nearly every file needs, compiled once.
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <fmt/format.h>
#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <stop_token>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/life.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
