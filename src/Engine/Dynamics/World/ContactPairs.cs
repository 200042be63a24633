using System.Numerics;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// Tracks contacts. The solver reports shapes and substeps; here they become pairs of colliders, whose beginning
/// and end of contact are reported once the step is over.
/// </summary>
static class ContactPairs
{
    /// <summary>A pair that loses contact for a single step, as rattling toys do, hasn't parted.</summary>
    const int StepsToPart = 2;

    static readonly Dictionary<(int, int), ContactPair> s_pairs = [];
    static readonly List<ContactPair> s_begun = [];
    static readonly List<ContactPair> s_parting = [];
    static readonly List<(ContactPair Pair, Arbiter Arbiter, float Sign)> s_hits = [];
    static readonly List<ContactPair> s_over = [];
    static readonly Stack<ContactPair> s_spare = [];
    static int s_step;

    public static void BeginStep()
    {
        s_step++;
        foreach (var pair in s_over) s_spare.Push(pair);
        s_over.Clear();
        Surfaces.Refresh();
    }

    /// <summary>Called when the solver finds two shapes in contact, before it is solved.</summary>
    public static void Begin(Arbiter arbiter)
    {
        ref var data = ref arbiter.Handle.Data;
        var (a, b) = CollidersOf(arbiter);
        Surfaces.Meet(ref data, a, b);
        if (!Physics.ReportsContacts) return;
        var pair = FindOrBegin(a, b);
        pair.Touches++;
        pair.PartedAt = -1;
        if (pair.IsReported) return;
        float sign = pair.A == a ? 1 : -1;
        s_hits.Add((pair, arbiter, sign));
        if (pair.PointCount == 0) pair.RelativeVelocity = RelativeVelocity(data, arbiter) * sign;
        AddPoints(pair, data, sign);
    }

    public static void End(Arbiter arbiter)
    {
        var (a, b) = CollidersOf(arbiter);
        if (!s_pairs.TryGetValue(KeyOf(a, b), out var pair) || --pair.Touches > 0) return;
        pair.PartedAt = s_step;
        s_parting.Add(pair);
    }

    /// <summary>Called after each substep, to sum up the impulses of a hit.</summary>
    public static void AddImpulses(TimeStep step)
    {
        foreach (var (pair, arbiter, sign) in s_hits) pair.Impulse += ImpulseOf(arbiter.Handle.Data) * sign;
    }

    public static bool Concerns(Arbiter arbiter, Collider collider)
    {
        var (a, b) = CollidersOf(arbiter);
        return ReferenceEquals(a, collider) || ReferenceEquals(b, collider);
    }

    /// <summary>The collider is disabled or destroyed; its contacts are no longer reported.</summary>
    public static void Forget(Collider collider)
    {
        while (collider.Contacts.Count > 0) Remove(collider.Contacts[^1]);
    }

    /// <summary>Raises the contact callbacks, which may change the world freely.</summary>
    public static void Report()
    {
        s_hits.Clear();
        for (int i = 0; i < s_begun.Count; i++)
        {
            if (ContactCalls.IsNotifiedFirst(s_begun[i].A) || ContactCalls.IsNotifiedFirst(s_begun[i].B)) ReportBegin(s_begun[i]);
        }

        for (int i = 0; i < s_begun.Count; i++) ReportBegin(s_begun[i]);
        s_begun.Clear();
        ReportEndedContacts();
    }

    public static void Clear()
    {
        s_pairs.Clear();
        s_begun.Clear();
        s_parting.Clear();
        s_hits.Clear();
    }

    static void ReportBegin(ContactPair pair)
    {
        if (pair.IsReported) return;
        pair.IsReported = true;
        ContactCalls.Dispatch(pair, ContactCalls.ContactPhase.Begin);
    }

    static void ReportEndedContacts()
    {
        for (int i = s_parting.Count - 1; i >= 0; i--)
        {
            var pair = s_parting[i];
            if (pair.PartedAt >= 0 && s_step - pair.PartedAt < StepsToPart) continue;
            s_parting.RemoveAt(i);
            if (pair.IsOver || pair.PartedAt < 0) continue;
            pair.ClearImpact();
            ContactCalls.Dispatch(pair, ContactCalls.ContactPhase.End);
            if (!pair.IsOver) Remove(pair);
        }
    }

    static ContactPair FindOrBegin(Collider a, Collider b)
    {
        var key = KeyOf(a, b);
        if (s_pairs.TryGetValue(key, out var pair)) return pair;
        pair = s_spare.Count > 0 ? s_spare.Pop() : new ContactPair();
        pair.Begin(a, b);
        s_pairs.Add(key, pair);
        a.Contacts.Add(pair);
        b.Contacts.Add(pair);
        s_begun.Add(pair);
        return pair;
    }

    static void Remove(ContactPair pair)
    {
        s_pairs.Remove(KeyOf(pair.A, pair.B));
        pair.A.Contacts.Remove(pair);
        pair.B.Contacts.Remove(pair);
        pair.IsOver = true;
        s_over.Add(pair);
    }

    static (Collider A, Collider B) CollidersOf(Arbiter arbiter)
    {
        var key = arbiter.Handle.Data.Key;
        return (PhysicsWorld.ShapeOf(key.Key1).Collider, PhysicsWorld.ShapeOf(key.Key2).Collider);
    }

    static (int, int) KeyOf(Collider a, Collider b) =>
        a.InstanceId < b.InstanceId ? (a.InstanceId, b.InstanceId) : (b.InstanceId, a.InstanceId);

    static void AddPoints(ContactPair pair, in ContactData data, float sign)
    {
        if ((data.UsageMask & ContactData.MaskContact0) != 0) AddPoint(pair, data, data.Contact0, sign);
        if ((data.UsageMask & ContactData.MaskContact1) != 0) AddPoint(pair, data, data.Contact1, sign);
        if ((data.UsageMask & ContactData.MaskContact2) != 0) AddPoint(pair, data, data.Contact2, sign);
        if ((data.UsageMask & ContactData.MaskContact3) != 0) AddPoint(pair, data, data.Contact3, sign);
    }

    /// <summary>Half way between the two surfaces, which lie a skin's breadth within each other.</summary>
    static void AddPoint(ContactPair pair, in ContactData data, in ContactData.Contact contact, float sign)
    {
        var onFirst = data.Body1.Data.Position + contact.RelativePosition1;
        var onSecond = data.Body2.Data.Position + contact.RelativePosition2;
        pair.AddPoint((onFirst + onSecond) * 0.5f, contact.Normal * sign);
    }

    static Vector3 RelativeVelocity(in ContactData data, Arbiter arbiter) =>
        HitVelocity(arbiter.Body2, data.Contact0.RelativePosition2) - HitVelocity(arbiter.Body1, data.Contact0.RelativePosition1);

    /// <summary>Bodies hit with the speed of their centre; kinematic ones with that of the spot, since they may swing.</summary>
    static JVector HitVelocity(RigidBody body, in JVector spot) =>
        body.MotionType == MotionType.Kinematic ? body.Velocity + body.AngularVelocity % spot : body.Velocity;

    /// <summary>The impulse on the second body.</summary>
    static Vector3 ImpulseOf(in ContactData data)
    {
        var sum = JVector.Zero;
        if ((data.UsageMask & ContactData.MaskContact0) != 0) sum += ImpulseOf(data.Contact0);
        if ((data.UsageMask & ContactData.MaskContact1) != 0) sum += ImpulseOf(data.Contact1);
        if ((data.UsageMask & ContactData.MaskContact2) != 0) sum += ImpulseOf(data.Contact2);
        if ((data.UsageMask & ContactData.MaskContact3) != 0) sum += ImpulseOf(data.Contact3);
        return sum;
    }

    static JVector ImpulseOf(in ContactData.Contact contact) =>
        contact.Normal * contact.Impulse
        + contact.Tangent1 * contact.TangentImpulse1 + contact.Tangent2 * contact.TangentImpulse2;
}
