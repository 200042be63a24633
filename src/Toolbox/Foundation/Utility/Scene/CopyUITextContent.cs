using Engine.Device;
using Engine.Maths;
using Engine.UI;

namespace Foundation;

/// <summary>Lets the player copy a text, such as an id for support; the text flashes green.</summary>
public sealed class CopyUITextContent : Component
{
    static readonly Color s_flash = new(0, 1, 0);

    bool m_isFlashing;

    [Callable]
    public void Copy()
    {
        var text = Get<Text>();
        if (text == null) return;
        Clipboard.Current.Text = text.Value;
        if (!m_isFlashing) Flash(text).Forget();
    }

    async Promise Flash(Text text)
    {
        m_isFlashing = true;
        var color = text.Color;
        text.Color = s_flash;
        await Promise.Wait(0.5f);
        if (text != null) text.Color = color;
        m_isFlashing = false;
    }
}
