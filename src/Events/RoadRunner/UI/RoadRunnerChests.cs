using Engine.Drawing;

namespace Core.LiveOps.RoadRunner;

/// <summary>The pictures of the chests, in the order of <see cref="ChestColor"/>.</summary>
public sealed class RoadRunnerChests : DataAsset
{
    [Authored] List<Sprite> m_closed = [], m_open = [];

    public Sprite Of(ChestColor color, bool isOpen) => (isOpen ? m_open : m_closed)[Enum.IsDefined(color) ? (int)color : 0];
}
