namespace Core.Gameplay;

/// <summary>Keeps its object just above the arena's floor, which rises for wagons and boats.</summary>
[ExecutionOrder(ArenaSpace.WakeOrder)]
public sealed class FloorRider : Component
{
    [Authored] float m_clearance = 0.03f;

    public override void OnLateUpdate()
    {
        if (ArenaSpace.FloorHeight is { } floor && MathF.Abs(Owner.Position.Y - floor - m_clearance) > 0.001f)
            Owner.Position = Owner.Position with { Y = floor + m_clearance };
    }
}
