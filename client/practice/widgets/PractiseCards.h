// Cards for a practice outside its match: a cell in the list of drills, and the window with a drill's result. The code
// that shows a card sets the practice's table row and the handlers.
#pragma once

#include <functional>
#include <vector>

#include "client/halltables/Amounts.h"
#include "client/practice/match/PractiseBehaviour.h"

namespace hc {

class PractiseCard : public Component {
public:
    uint32_t practise_id() const;
    void set_practise_id(uint32_t id);
    const PractiseData* practise() const { return _practise; }
    void set_practise(const PractiseData* row);

protected:
    virtual void ShowRow(const PractiseData& row) {}

    std::vector<Subscription> m_clicks;

private:
    const PractiseData* _practise = nullptr;
};

class PractiseItem : public PractiseCard {
public:
    void SetAwards(const Amounts& awards);
    bool completed() const;
    void set_completed(bool isCompleted);

    std::function<void(PractiseItem*)> onEnter;

protected:
    void OnCreated() override;
    void ShowRow(const PractiseData& row) override;
};

class PractiseResult : public PractiseCard {
public:
    using OnClick = std::function<void(SceneObject*)>;

    void SetAwards(const Amounts& awards);
    bool completed() const;
    void set_completed(bool isCompleted);
    const std::vector<ObjectiveState>& states() const { return _states; }
    void set_states(const std::vector<ObjectiveState>& states);
    uint32_t num_complete() const { return _num_complete; }
    // Shows how many objectives were completed. Call this after set_states(), because the total is shown, too.
    void set_num_complete(uint32_t count);

    OnClick onOK, onRestart, onClose;

protected:
    void OnCreated() override;
    void ShowRow(const PractiseData& row) override;

private:
    std::vector<ObjectiveState> _states;
    uint32_t _num_complete = 0;
};

}  // namespace hc
