/*
 * Turns text into keys and back, and computes values between the keys. The constructor puts the
 * keys in order of time, and the rest relies on this: At() searches them by halves, and SlopeAt()
 * takes the neighbours of an index as the keys before and after it.
 */
#include "stage/play/Curve.h"

#include <algorithm>

#include "base/Text.h"
#include "base/TypeText.h"

namespace hc {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {
    // The sort is stable, so keys at the same time keep their given order and can form a jump: "0
    // 0; 1 0; 1 5" is 0 until just before 1, and 5 at 1.
    std::stable_sort(m_keys.begin(), m_keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

Curve Curve::Read(std::string_view text) {
    std::vector<Key> keys;
    if (Trim(text).empty()) return Curve();
    for (const std::string_view part : Split(text, ';')) {
        std::vector<std::string_view> words = Split(Trim(part), ' ');
        std::erase(words, "");
        if (words.size() < 2 || words.size() > 3) throw FormatError(Format("\"{0}\" isn't a curve key.", part));
        Key key = {ParseStrict<float>(words[0]), ParseStrict<float>(words[1])};
        if (words.size() == 3) key.form = TypeText<CurveForm>::Read(words[2]);
        keys.push_back(key);
    }
    return Curve(std::move(keys));
}

std::string Curve::Write() const {
    std::string text;
    for (const Key& key : m_keys) {
        FormatTo(text, "{0}{1} {2}", text.empty() ? "" : "; ", key.time, key.value);
        // Read() makes a key Smooth if it has no form, so this one can be left out.
        if (key.form != CurveForm::Smooth) FormatTo(text, " {0}", key.form);
    }
    return text;
}

float Curve::At(float time) const {
    if (m_keys.empty()) return 0;
    const auto next = std::upper_bound(m_keys.begin(), m_keys.end(), time,
                                       [](float wanted, const Key& key) { return wanted < key.time; });
    if (next == m_keys.begin()) return m_keys.front().value;
    const Key& from = *(next - 1);
    if (next == m_keys.end() || from.form == CurveForm::Step) return from.value;

    // Above 0, since `next` is later than `time` and `from` isn't.
    const float step = next->time - from.time;
    const float t = (time - from.time) / step;
    const float rise = next->value - from.value;
    if (from.form == CurveForm::Linear) return from.value + rise * t;
    const auto index = static_cast<size_t>(next - m_keys.begin());
    // `t` runs from 0 to 1 instead of over seconds, so slopes are scaled by `step`. With "0 0; 1
    // 10" both are 0, and t = 0.25 gives 0.25 * 0.25 * (30 - 5) = 1.5625.
    const float leaving = SlopeAt(index - 1) * step;
    const float arriving = SlopeAt(index) * step;
    return from.value + t * (leaving + t * (3 * rise - 2 * leaving - arriving + t * (leaving + arriving - 2 * rise)));
}

// Returns the curve's slope at a key. It is 0 at the first and last key, and at local minima and maxima. Elsewhere it
// is the harmonic mean of the slopes to the previous and the next key. So the curve never overshoots a key.
float Curve::SlopeAt(size_t index) const {
    if (index == 0 || index + 1 == m_keys.size()) return 0;
    const Key& before = m_keys[index - 1];
    const Key& here = m_keys[index];
    const Key& after = m_keys[index + 1];
    if (here.time == before.time || after.time == here.time) return 0;
    const float in = (here.value - before.value) / (here.time - before.time);
    const float out = (after.value - here.value) / (after.time - here.time);
    // The test also keeps in + out from being 0. Slopes of 1 and 3 give 6 / 4 = 1.5.
    return in * out <= 0 ? 0 : 2 * in * out / (in + out);
}

}  // namespace hc
