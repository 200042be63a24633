using System.Numerics;
using Engine.Drawing;

namespace Core.UI;

/// <summary>How a reward tile pops up, drifts and fades where it stands.</summary>
public sealed class RewardItemAnimationConfig : DataAsset
{
    [Authored] public Vector3 StartScale { get; set; }
    [Authored] public Vector3 EndScale { get; set; } = Vector3.One;
    [Authored] public float ScaleDuration { get; set; } = 0.2f;
    [Authored] public float ScaleStartDelay { get; set; }
    [Authored] public EaseSelector ScaleEase { get; set; } = JTEase.OutBack;

    [Authored] public Vector3 MoveBy { get; set; } = new(0, 320, 0);
    [Authored] public float MoveDuration { get; set; } = 1;
    [Authored] public float MoveStartDelay { get; set; } = 0.2f;
    [Authored] public EaseSelector MoveEase { get; set; } = JTEase.Linear;

    [Authored] public float StartAlpha { get; set; } = 1;
    [Authored] public float EndAlpha { get; set; }
    [Authored] public float FadeDuration { get; set; } = 0.4f;
    [Authored] public float FadeStartDelay { get; set; } = 0.75f;
    [Authored] public JTEase FadeEase { get; set; } = JTEase.OutQuad;

    [Authored] public Vector3 IconScale { get; set; } = Vector3.One;
    [Authored] public Vector2 IconOffset { get; set; }

    /// <summary>Shows <see cref="IconSprite"/> instead of the resource's icon.</summary>
    [Authored] public bool OverrideIconSprite { get; set; }

    [Authored] public Sprite? IconSprite { get; set; }
}
