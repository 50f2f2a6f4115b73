#pragma once

#include <map>
#include <string>

// The files of a template that is composed of `count` others, "Parts/0" and so on. The text of each of those is `part`.
inline std::map<std::string, std::string> TemplateOfMany(const std::string& path, int count,
                                                         const std::string& part = R"({"Type": "Template", "Data": {}})") {
    std::map<std::string, std::string> files;
    std::string children;
    for (int i = 0; i < count; ++i) {
        const std::string name = "Parts/" + std::to_string(i);
        files[name + ".json"] = part;
        children += std::string(i > 0 ? ", " : "") + R"({"Template": ")" + name + "\"}";
    }
    files[path + ".json"] = R"({"Type": "Template", "Data": {"Children": [)" + children + "]}}";
    return files;
}
