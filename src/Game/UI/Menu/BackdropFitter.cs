using System.Numerics;
using Engine.Drawing;
using Engine.Input;

namespace Core.UI;

/// <summary>
/// Keeps the menu's backdrop covering the window, whatever the window's shape and the picture's resolution.
/// It sizes the renderer rather than scaling it, so that what stands in front keeps the size of the interface.
/// </summary>
public sealed class BackdropFitter : Component
{
    /// <summary>The smallest area that the menu's camera shows, in world units.</summary>
    static readonly Vector2 s_leastView = new(10.8f, 19.2f);

    /// <summary>What belongs to the picture and grows with it, such as the boat on its sea.</summary>
    [Authored] SceneObject? m_details;

    SpriteRenderer m_renderer = null!;

    public override void OnCreate() => m_renderer = Get<SpriteRenderer>()!;

    public override void OnLateUpdate()
    {
        if (m_renderer.Sprite == null) return;
        var view = Screen.Size * Larger(s_leastView / Screen.Size);
        var picture = m_renderer.Sprite.Size;
        var size = picture * Larger(view / picture);
        if (size == m_renderer.Size) return;
        m_renderer.Size = size;
        if (m_details != null) m_details.LocalScale = new Vector3(size.Y / s_leastView.Y);
    }

    static float Larger(Vector2 pair) => MathF.Max(pair.X, pair.Y);
}
