using Core.Gameplay;

namespace Core.LiveOps;

/// <summary>What simulated wins need of the gameplay scene, which they don't load.</summary>
public sealed class BatchWinDebugRefs : DataAsset
{
    public const string ResourcePath = "features/options/BatchWinDebugRefs";

    [Authored] public LevelRewardConfig LevelRewardConfig { get; private set; } = null!;

    [Authored] public EntityDatabase EntityDatabase { get; private set; } = null!;
}
