/*
 * Turns SVG text into a picture by running an external renderer, unless the files of an earlier
 * run still match the text.
 */
#include "tools/dataforge/people/Drawing.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/Errors.h"
#include "base/Files.h"

namespace hc {

Picture RenderSvg(const std::string& svg, const std::filesystem::path& kept) {
    std::string drawing = kept.string() + ".svg", picture = kept.string() + ".png";
    if (ReadFile(drawing) != svg || !std::filesystem::exists(picture)) {
        // The old image must go before the new text is written. Otherwise, after a failed
        // rendering, the next call would find matching text and return the outdated image.
        std::filesystem::remove(picture);
        WriteFile(drawing, svg);
        std::string program = RSVG_CONVERT, to = "-o", unfinished = picture + ".part";
        char* const arguments[] = {program.data(), to.data(), unfinished.data(), drawing.data(), nullptr};
        pid_t child = 0;
        int status = 0;
        // A non-zero status covers both an error exit and a death by signal.
        if (posix_spawn(&child, RSVG_CONVERT, nullptr, nullptr, arguments, environ) != 0 ||
            waitpid(child, &status, 0) != child || status != 0) {
            throw Error(drawing + " can't be drawn.");
        }
        std::filesystem::rename(unfinished, picture);  // otherwise an interrupted build would leave half an image
    }
    return Picture::Decode(ReadFile(picture).value());
}

}  // namespace hc
