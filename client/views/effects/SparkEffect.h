// Makes an object flash: switches it between its own material and another one at a steady pace. Call Update() in each
// frame.
#pragma once

#include <memory>

namespace hc {

class Material;
namespace GameUtils {
class Timer4View;
}

class SparkEffect {
public:
    class ISparkTarget {
    public:
        virtual ~ISparkTarget() = default;
        virtual void SetSparkMaterial(const std::shared_ptr<Material>& material) = 0;
        virtual void RestoreMaterial() = 0;
    };

    // `interval` is the time between two changes of the material, in seconds. `count` is the number of these changes,
    // or -1 to flash without end.
    SparkEffect(std::shared_ptr<Material> material, ISparkTarget& target, float interval, int count);
    ~SparkEffect();

    void EnableSpark(bool isOn);
    // Does the same as EnableSpark(), but only if `isOn` has changed, so it may be called in every frame.
    void EnableFreqSpark(bool isOn);
    void Update(float deltaTime);
    void OnDestroy();

private:
    void Show(bool isOriginal);

    ISparkTarget& m_target;
    std::shared_ptr<Material> m_matSpark;
    std::unique_ptr<GameUtils::Timer4View> m_sparkTimer;
    bool m_freqSparkMark = false;
    bool _orig = true;
};

}  // namespace hc
