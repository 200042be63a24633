using Engine.Device;

namespace Foundation;

/// <summary>Lets a button copy a variable's value, such as the player's number for the support.</summary>
public sealed class VariableToClipboard : Component
{
    [Authored] Variable m_variable = null!;

    [Callable]
    public void Copy()
    {
        string text = m_variable.GetValueAsObject()?.ToString() ?? "";
        Log.Message("Copy " + text);
        Clipboard.Current.Text = text;
    }
}
