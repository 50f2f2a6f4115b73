#pragma once

// What every test needs, compiled once.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../src/precompiled.h"
