using Engine.Loop;

namespace Core.Gameplay.UI;

/// <summary>For what stands in the place of the level's plate, which is hidden meanwhile: with stages or a tag it would stick out.</summary>
public sealed class OverLevelPlate : Component
{
    static int s_count;

    static OverLevelPlate() => FreshStart.Add(static () => s_count = 0);

    public static bool IsAnyShown => s_count > 0;

    public override void OnEnable() => s_count++;

    public override void OnDisable() => s_count--;
}
