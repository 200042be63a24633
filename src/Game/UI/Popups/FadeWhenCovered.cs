using Engine.Loop;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Fades a popup away while another one is open in front of it, so that it doesn't peek out behind that one.</summary>
public sealed class FadeWhenCovered : Component
{
    [Authored] SceneObject m_part = null!;
    [Authored] float m_seconds = 0.16f;

    float m_alpha = 1;

    public override void OnEnable() => SetAlpha(1);

    public override void OnLateUpdate()
    {
        // It doesn't fade in again if it closes together with the popup in front of it.
        if (m_alpha < 1 && Owner.Get<Popup>()!.IsClosing) return;
        SetAlpha(Mathx.MoveTowards(m_alpha, IsCovered() ? 0 : 1, Time.UnscaledDelta / m_seconds));
    }

    bool IsCovered()
    {
        var layer = Owner.Parent;
        for (int i = Owner.SiblingIndex + 1; layer != null && i < layer.ChildCount; i++)
        {
            if (layer.Child(i).TryGet(out Popup? popup) && popup.IsOpen && !popup.IsClosing) return true;
        }

        return false;
    }

    void SetAlpha(float alpha)
    {
        if (alpha == m_alpha) return;
        m_alpha = alpha;
        m_part.GetOrAdd<CanvasGroup>().Alpha = alpha;
    }
}
