using System.Numerics;

namespace Core.Gameplay;

/// <summary>The state of a transition from one stage to the next.</summary>
sealed class StageMove
{
    public required SceneObject Outgoing { get; init; }

    public required SceneObject Incoming { get; init; }

    /// <summary>The index of the outgoing stage.</summary>
    public required int From { get; init; }

    /// <summary>The index of the last stage that waits behind the incoming one.</summary>
    public int LastWaiting { get; set; }

    /// <summary>The two are linked, so one pulls the other.</summary>
    public required bool IsChained { get; init; }

    public float ExitDistance { get; set; }

    public float EnterDistance { get; set; }

    public float FovStart { get; init; }

    public float FovTarget { get; set; }

    /// <summary>In seconds.</summary>
    public float Duration { get; init; }

    /// <summary>Where each stage stood at first.</summary>
    public Vector3[] Places { get; set; } = [];

    /// <summary>How far each stage has come.</summary>
    public float[] Travel { get; set; } = [];
}
