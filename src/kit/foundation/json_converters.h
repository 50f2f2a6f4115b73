#pragma once

namespace engine {
class DataType;
}

namespace foundation {

// Forms that a Describe function gives to members which are written as text: f("Offset", m_offset, Vector2Converter()).
// Texts hold the shortest digits that read back to the same number.

const engine::DataType& Vector2Converter();  // "(1.5, 2)"
const engine::DataType& Vector3Converter();  // "(1.5, 2, 0)"
const engine::DataType& ColorConverter();    // "RGBA(1, 0.5, 0, 1)"

// Lists of vectors, each with two decimals: ["(1.50, 2.00)"]. Anything but an array reads as an empty list.
const engine::DataType& Vector2ArrayConverter();
const engine::DataType& Vector3ArrayConverter();

// A time span, written as "01:30:00" and read from that or from {"Hours": 1, "Minutes": 30}.
const engine::DataType& TimeSpanConverter();

}  // namespace foundation
