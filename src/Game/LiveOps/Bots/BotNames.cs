using Engine.Content;

namespace Core.LiveOps;

/// <summary>What the rivals in events are called.</summary>
public sealed class BotNames : DataAsset
{
    [Authored] List<string> m_names = [];

    public static IReadOnlyList<string> All => Assets.Load<BotNames>("features/live-ops/BotNames").m_names;
}
