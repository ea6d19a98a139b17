// One page of the gallery. Most of it is in a template of the same name in pages/, and `fill` adds what needs code. The
// template can be changed while the gallery runs: go to the next page and back to see the change.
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

// Returns all pages in order. The list is in GalleryPage.cpp, and the `fill` functions are in the files of the pages.
const std::vector<GalleryPage>& GalleryPages();

// Shows this page in place of the current one.
void ShowPage(const GalleryPage& page);

}  // namespace hc
