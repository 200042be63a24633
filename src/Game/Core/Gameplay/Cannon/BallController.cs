using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;

namespace Core.Gameplay;

/// <summary>The player's hand: turns a touch into an aim point and a release into a shot.</summary>
public sealed partial class BallController : Component
{
    static BallController() => FreshStart.Add(static () => Instance = null);

    public static BallController? Instance { get; private set; }

    public override void OnCreate() => Instance = this;

    public void SetEnabled(bool enabled) { }

    /// <summary>Loads a ball unless one is loaded.</summary>
    public void ResetBall() { }

    /// <summary>Takes all balls away and loads a new one.</summary>
    public void ResetEverything() { }

    /// <summary>Takes all balls away.</summary>
    public void ClearBalls() { }

    /// <summary>Touches below the tables' lower edge on the screen are not shots.</summary>
    public void SetBottomDeadZone(IReadOnlyList<Table> tables, Camera camera) { }

    public void ResetBottomDeadZone() { }
}
