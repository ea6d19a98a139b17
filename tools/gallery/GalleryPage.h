// One page of the gallery. Most of it stands in a template of the same name in pages/, which can be changed while the
// gallery runs: go to the next page and back. `fill` adds what needs code.
#pragma once

#include <string_view>
#include <vector>

namespace hc {

class SceneObject;

struct GalleryPage {
    std::string_view name;
    std::string_view about;
    void (*fill)(SceneObject& page) = nullptr;
};

// All of them, in order. Each file of pages defines its own `fill`; the list stands in GalleryPage.cpp.
const std::vector<GalleryPage>& GalleryPages();

// Makes the page in place of any other.
void ShowPage(const GalleryPage& page);

}  // namespace hc
