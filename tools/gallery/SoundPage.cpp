// The page that has a button for each sound in the package's folders Audio/Misc and Audio/UIBgm (music).
#include <filesystem>

#include "base/Files.h"
#include "stage/objects/Instantiate.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

// Plays one sound through an audio source that it shares with the other buttons of its list, so a
// new sound takes the place of the last one.
class SoundButton : public Component {
public:
    std::string path;
    Ref<AudioSource> source;

protected:
    void OnCreated() override {
        // The handler reads `path` and `source` only when the button is clicked, so AddButtons can
        // set them after it has added the component.
        m_clicked = object().GetComponent<Button>()->onClick.Add([this](SceneObject&) {
            const auto clip = Assets::Instance().sound(path);
            // Music stops when its button is pressed again.
            const bool isStopped = source->loop() && source->isPlaying() && source->clip() == clip;
            // The test above must come first: once the source has the new clip, its clip would
            // match whichever button was pressed. Sounds that don't loop start again instead of
            // stopping.
            source->set_clip(clip);
            isStopped ? source->Stop() : source->Play();
        });
    }

private:
    // Kept with the component, because the handler captures `this`.
    Subscription m_clicked;
};

void AddButtons(SceneObject& parent, const std::string& folder, AudioSource& source) {
    const std::filesystem::path files = ProgramFolder().parent_path() / "data/Audio" / folder;
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(files)) names.push_back(file.path().stem().string());
    // A directory is listed in no particular order.
    std::sort(names.begin(), names.end());
    for (const std::string& name : names) {
        SceneObject& button = *Instantiate("ui/button", &parent);
        button.Find("Text")->GetComponent<Label>()->set_text(name);
        SoundButton& sound = button.AddComponent<SoundButton>();
        // Relative to data/Audio, which Prepare() in main.cpp adds to the asset folders, and
        // without the file's extension, as in "Misc/name".
        sound.path = folder + "/" + name;
        sound.source = source;
    }
}

}  // namespace

// Effects and music have separate sources, so an effect doesn't replace the music that is playing.
void FillSound(SceneObject& page) {
    AddButtons(*page.FindDeep("Sounds"), "Misc", *page.FindDeep("Effects")->GetComponent<AudioSource>());
    AddButtons(*page.FindDeep("Music"), "UIBgm", *page.FindDeep("Band")->GetComponent<AudioSource>());
}

}  // namespace hc
