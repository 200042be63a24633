using Engine.Maths;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Four steps of one colour: the top of a face, its foot, its shaded side, its rim.</summary>
sealed class Tone
{
    [Authored] string m_name = "";
    [Authored] Color m_light;
    [Authored] Color m_base;
    [Authored] Color m_deep;
    [Authored] Color m_dark;

    public void AddTo(Dictionary<string, Color> colors)
    {
        colors[m_name] = m_base;
        colors[m_name + ".light"] = m_light;
        colors[m_name + ".base"] = m_base;
        colors[m_name + ".deep"] = m_deep;
        colors[m_name + ".dark"] = m_dark;
    }
}
