#pragma once

#include <cstdint>

namespace Core::GameShared {

class Gamelogic;
class GridObjectInstance;

// Changes the objective value of the object it is attached to, for as long as it stays there.
class GridObjectModifier {
public:
    GridObjectModifier() = default;
    explicit GridObjectModifier(bool affectsCombos) : m_effectiveForCombos(affectsCombos) {}
    GridObjectModifier(const GridObjectModifier&) = delete;
    GridObjectModifier& operator=(const GridObjectModifier&) = delete;
    virtual ~GridObjectModifier() = default;

    virtual void Init(Gamelogic* gamelogic, GridObjectInstance* instance);
    virtual void Transfer(GridObjectInstance* instance);
    virtual void Dispose();
    virtual int32_t ModifyObjectiveValue(int32_t value) const { return value; }
    virtual int32_t ModifyChildObjectiveValue(int32_t value) const { return value; }
    // Takes the modifier off its object, which disposes it.
    virtual void Remove();

    // None before it is attached and once it is off.
    GridObjectInstance* Instance() const { return m_instance; }
    bool AffectsCombos() const { return m_effectiveForCombos; }

protected:
    Gamelogic* m_gamelogic = nullptr;
    GridObjectInstance* m_instance = nullptr;
    bool m_effectiveForCombos = false;
};

} // namespace Core::GameShared
