using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;
using Jitter2.Unmanaged;

namespace Engine.Dynamics;

/// <summary>
/// The solver constraint behind a joint. In each substep it measures the anchors' offset and the bodies' relative rotation, and
/// corrects both as <see cref="JointRules"/> say.
/// </summary>
sealed unsafe class JointConstraint : Constraint
{
    static readonly uint s_dispatch = RegisterFullConstraint(&Prepare, &Iterate);
    static JointState[] s_states = new JointState[64];
    static readonly Stack<int> s_freeSlots = [];
    static int s_slotCount;

    int m_slot;

    public ref JointRules Rules => ref s_states[m_slot].Rules;

    /// <summary>Takes the constraint out of the solver.</summary>
    public void End()
    {
        if (IsValid) Body1.World.Remove(this);
        s_states[m_slot] = default;
        s_freeSlots.Push(m_slot);
    }

    public override void ResetWarmStart() => s_states[m_slot].ResetImpulses();

    protected override void Create()
    {
        if (!s_freeSlots.TryPop(out m_slot)) m_slot = s_slotCount++;
        if (m_slot == s_states.Length) Array.Resize(ref s_states, m_slot * 2);
        DispatchId = s_dispatch;
        Unsafe.As<ConstraintData, SlotData>(ref Handle.Data).Slot = m_slot;
    }

    static void Prepare(ref ConstraintData constraint, in TimeStep step) =>
        StateOf(ref constraint).Prepare(ref constraint.Body1.Data, ref constraint.Body2.Data, step.SubstepDt);

    static void Iterate(ref ConstraintData constraint, in TimeStep step) =>
        StateOf(ref constraint).Solve(ref constraint.Body1.Data, ref constraint.Body2.Data);

    static ref JointState StateOf(ref ConstraintData constraint) =>
        ref s_states[Unsafe.As<ConstraintData, SlotData>(ref constraint).Slot];

    /// <summary>Mirrors the header of the solver's constraint data; the rest of the slot is ours.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct SlotData
    {
        public int Internal;
        public uint DispatchId;
        public ulong ConstraintId;
        public JHandle<RigidBodyData> Body1;
        public JHandle<RigidBodyData> Body2;
        public int Slot;
    }
}
