namespace Foundation.UIStates;

/// <summary>All states of the game, to be found by name.</summary>
public sealed class UIStates : DataAsset
{
    static UIStates? s_instance;

    /// <summary>The one that the <see cref="UIStateManager"/> was given.</summary>
    public static UIStates Instance
    {
        get => s_instance != null ? s_instance : throw new InvalidOperationException("UIStates is not initialized");
        internal set => s_instance = value;
    }

    [Authored] public List<UIState> States { get; } = [];

    public UIState? GetState(string varName) => States.Find(state => state.VariableName == varName);
}
