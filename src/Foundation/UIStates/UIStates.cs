using Engine.Objects;

namespace Foundation.UIStates;

/// <summary>All states of the game, to be found by name.</summary>
public sealed class UIStates : DataAsset
{
    [Authored] public List<UIState> States { get; } = [];

    public UIState? GetState(string variableName) => States.Find(state => state.VariableName == variableName);
}
