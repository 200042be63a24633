using System.Collections;
using Engine.Dynamics;
using Engine.Loop;

namespace Engine.Objects;

/// <summary>
/// A piece of behaviour on a <see cref="SceneObject"/>. Its life: <see cref="OnCreate"/> once when its object is first
/// active, <see cref="OnEnable"/> each time it starts to run, <see cref="OnStart"/> once before its first frame, physics
/// step or late update, then the frame callbacks, <see cref="OnDisable"/> and at last <see cref="OnDestroy"/>.
/// </summary>
public abstract class Component : EngineObject
{
    bool m_enabled = true;

    protected Component() => Kind = ComponentKind.Of(GetType());

    public SceneObject Owner { get; internal set; } = null!;

    /// <summary>The component's own switch; it runs only while its object is active, too.</summary>
    [Authored]
    public bool Enabled
    {
        get => m_enabled;
        set
        {
            if (!Set(ref m_enabled, value)) return;
            if (value && IsCreated && Owner.IsActive) Lifecycle.Enable(this);
            else if (!value) Lifecycle.Disable(this);
        }
    }

    public bool IsActiveAndEnabled => m_enabled && !IsDestroyed && Owner.IsActive;

    internal ComponentKind Kind { get; }

    internal bool IsCreated { get; set; }

    /// <summary>Between <see cref="OnEnable"/> and <see cref="OnDisable"/>.</summary>
    internal bool IsRunning { get; set; }

    internal bool IsStarted { get; set; }

    public virtual void OnCreate() { }

    public virtual void OnEnable() { }

    public virtual void OnStart() { }

    public virtual void OnPhysicsStep() { }

    public virtual void OnUpdate() { }

    public virtual void OnLateUpdate() { }

    public virtual void OnDisable() { }

    public virtual void OnDestroy() { }

    /// <summary>
    /// A collider of this object began to touch another one. Contacts and triggers are reported at the end of a physics step, to
    /// the components beside the collider and to those of the object that carries its body.
    /// </summary>
    public virtual void OnContactBegin(in Contact contact) { }

    /// <summary>Two colliders parted. Not called when one of them was switched off or destroyed.</summary>
    public virtual void OnContactEnd(in Contact contact) { }

    /// <summary>A collider came into a trigger of this object, or one of its own colliders into another's trigger.</summary>
    public virtual void OnTriggerEnter(Collider other) { }

    public virtual void OnTriggerExit(Collider other) { }

    /// <summary>The window gained or lost the focus.</summary>
    public virtual void OnFocus(bool hasFocus) { }

    /// <summary>The program was minimised or suspended, or came back.</summary>
    public virtual void OnPause(bool isPaused) { }

    public virtual void OnQuit() { }

    /// <summary>
    /// The object's world transform changed. Called during the change, once until the transform is read again: set a flag and do
    /// the work later.
    /// </summary>
    internal virtual void OnMoved() { }

    public T? Get<T>() where T : class => Owner.Get<T>();

    /// <summary>
    /// Runs the routine up to its first wait, then resumes it after the updates of later frames while the object is active.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps) => Routines.Start(steps, this);

    public void StopAllRoutines() => Routines.StopAll(this);

    internal sealed override void TearDown()
    {
        Lifecycle.Destroy(this);
        Owner.Forget(this);
        base.TearDown();
    }
}
