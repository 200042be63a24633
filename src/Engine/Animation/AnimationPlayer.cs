using Engine.Objects;

namespace Engine.Animation;

/// <summary>Base of components that move things by clips once a frame, between the updates and the late updates.</summary>
public abstract class AnimationPlayer : Component
{
    /// <summary>Runs on while the game's own time stands still or goes slower.</summary>
    [Authored] public bool UsesUnscaledTime { get; set; }

    /// <summary>
    /// What plays has only just begun, so the time since the last frame isn't its own, and no frame may show the object
    /// before it has its first pose.
    /// </summary>
    internal bool HasJustBegun { get; private protected set; }

    public override void OnEnable()
    {
        HasJustBegun = true;
        AnimationLoop.Add(this);
    }

    public override void OnDisable() => AnimationLoop.Remove(this);

    /// <summary>Moves on by some seconds and shows the pose at once; 0 just shows it.</summary>
    public void Advance(float seconds)
    {
        HasJustBegun = false;
        Play(seconds);
    }

    private protected abstract void Play(float seconds);
}
