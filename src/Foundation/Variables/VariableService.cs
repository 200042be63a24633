using Engine.Objects;

namespace Foundation;

/// <summary>Registers the game's variables, before any service that reads one.</summary>
public sealed class VariableService : Service<VariableService>
{
    [Authored] public List<Variable> Variables { get; set; } = [];

    public override int ExecutionOrder => -100_000;

    public override void OnCreate()
    {
        base.OnCreate();
        Variable.Initialize(Variables);
    }
}
