using Engine.Maths;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Four shades of one colour: for the top of a face, its bottom, its shaded side and its rim.</summary>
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
