using Engine.Logging;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>Dispatches contact and trigger callbacks to the components that implement them.</summary>
static class ContactCalls
{
    public enum ContactPhase
    {
        Begin,
        End,
    }

    /// <summary>
    /// Both sides are called, each from its own point of view, even if the first destroys itself in its callback.
    /// </summary>
    public static void Dispatch(ContactPair pair, ContactPhase phase)
    {
        if (pair.IsOver) return;
        var (first, second, sign) = IsNotifiedFirst(pair.B) ? (pair.B, pair.A, 1) : (pair.A, pair.B, -1);
        DispatchToSide(pair, phase, first, second, sign);
        if (second != null) DispatchToSide(pair, phase, second, first, -sign);
    }

    public static bool IsNotifiedFirst(Collider collider) =>
        collider.Body is var body && body != null && body.ReceivesContactsFirst;

    public static void DispatchTrigger(Collider trigger, Collider visitor, ContactPhase phase)
    {
        if (trigger != null && visitor != null) DispatchTriggerToSide(trigger, visitor, phase);
        if (trigger != null && visitor != null) DispatchTriggerToSide(visitor, trigger, phase);
    }

    static void DispatchToSide(ContactPair pair, ContactPhase phase, Collider own, Collider other, float sign)
    {
        Span<ContactPoint> points = stackalloc ContactPoint[pair.Points.Length];
        for (int i = 0; i < points.Length; i++) points[i] = pair.Points[i] with { Normal = pair.Points[i].Normal * sign };
        var contact = new Contact
        {
            Own = own,
            Other = other,
            RelativeVelocity = pair.RelativeVelocity * -sign,
            Impulse = pair.Impulse * sign,
            Points = points,
        };

        var first = ReceiverOf(own);
        DispatchToObject(first, phase, contact);
        if (!ReferenceEquals(first, own.Owner)) DispatchToObject(own.Owner, phase, contact);
    }

    static void DispatchTriggerToSide(Collider own, Collider other, ContactPhase phase)
    {
        var first = ReceiverOf(own);
        DispatchToObject(first, phase, other);
        if (!ReferenceEquals(first, own.Owner)) DispatchToObject(own.Owner, phase, other);
    }

    static SceneObject ReceiverOf(Collider collider)
    {
        var home = collider.Home;
        return home == null ? collider.Owner : home.Node;
    }

    // Callbacks may add and remove components, so these loops look at the list anew each time.

    static void DispatchToObject(SceneObject receiver, ContactPhase phase, in Contact contact)
    {
        for (int i = 0; i < receiver.Components.Length; i++)
        {
            var component = receiver.Components[i];
            if (!component.IsRunning || component.IsDestroyed) continue;
            try
            {
                if (phase == ContactPhase.Begin) component.OnContactBegin(contact);
                else component.OnContactEnd(contact);
            }
            catch (Exception e) { EngineLog.CallbackFailed(component, "OnContact" + phase, e); }
        }
    }

    static void DispatchToObject(SceneObject receiver, ContactPhase phase, Collider other)
    {
        for (int i = 0; i < receiver.Components.Length; i++)
        {
            var component = receiver.Components[i];
            if (!component.IsRunning || component.IsDestroyed) continue;
            try
            {
                if (phase == ContactPhase.Begin) component.OnTriggerEnter(other);
                else component.OnTriggerExit(other);
            }
            catch (Exception e)
            {
                EngineLog.CallbackFailed(component, phase == ContactPhase.Begin ? "OnTriggerEnter" : "OnTriggerExit", e);
            }
        }
    }
}
