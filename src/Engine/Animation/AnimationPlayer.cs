using Engine.Objects;

namespace Engine.Animation;

/// <summary>Base of components that move things by clips once a frame, between the updates and the late updates.</summary>
public abstract class AnimationPlayer : Component
{
    /// <summary>Runs on while the game's own time stands still or goes slower.</summary>
    [Authored] public bool UsesUnscaledTime { get; set; }

    /// <summary>
    /// Playback has just started: the frame's delta time isn't applied, and the first pose must be written before the object is
    /// drawn.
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
