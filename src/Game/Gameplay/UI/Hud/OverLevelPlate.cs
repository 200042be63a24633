using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>For what stands in the place of the level's plate, which is hidden meanwhile: with stages or a tag it would stick out.</summary>
public sealed class OverLevelPlate : Component
{
    static readonly List<OverLevelPlate> s_enabled = [];

    /// <summary>A popup that has faded for a look at the level shows nothing.</summary>
    public static bool IsAnySeen
    {
        get
        {
            foreach (var cover in s_enabled)
            {
                if (CanvasGroup.AlphaOf(cover.Owner) > 0) return true;
            }

            return false;
        }
    }

    public override void OnEnable() => s_enabled.Add(this);

    public override void OnDisable() => s_enabled.Remove(this);
}
