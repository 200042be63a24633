using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>A further piece of a table's model, which follows its size: legs, the bed of a wagon, its wheels.</summary>
public sealed class TablePart
{
    [Authored] public MeshRenderer? Filter { get; set; }

    /// <summary>The piece as modelled for the table's native size.</summary>
    [Authored] public Mesh? Master { get; set; }

    /// <summary>Keeps its shape and only moves, as a wheel does. Others stretch like the top.</summary>
    [Authored] public bool Rigid { get; set; }

    /// <summary>The piece as it is shown.</summary>
    internal MeshCopy Copy { get; } = new();
}
