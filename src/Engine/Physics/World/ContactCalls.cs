/*
 * Turns one contact or trigger event into callbacks on both colliders involved. For each side it
 * tells the object of the body first, then the collider's own object if that is another one.
 * Contact data is stored once per pair and flipped by a sign for each side, while trigger
 * callbacks receive just the other collider.
 */
using Engine.Logging;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>Dispatches contact and trigger callbacks to the components that implement them.</summary>
static class ContactCalls
{
    public enum News
    {
        /// <summary>
        /// These names are appended to "OnContact" in the log, so they must match the contact
        /// callbacks.
        /// </summary>
        Begin,
        Stay,
        End,
    }

    /// <summary>
    /// Both sides are called, each from its own point of view, even if the first destroys itself in its callback.
    /// </summary>
    public static void Tell(ContactPair pair, News news)
    {
        if (pair.IsOver) return;
        // The stored normal suits B, so B gets sign 1 and A gets -1. A goes first unless B's body
        // asks to; if both ask, B still leads.
        var (first, second, sign) = HearsFirst(pair.B) ? (pair.B, pair.A, 1) : (pair.A, pair.B, -1);
        TellSide(pair, news, first, second, sign);
        if (second != null) TellSide(pair, news, second, first, -sign);
    }

    public static bool HearsFirst(Collider collider) => collider.Body is var body && body != null && body.HearsContactsFirst;

    public static void TellTrigger(Collider trigger, Collider visitor, News news)
    {
        // The trigger's side goes first, whatever HearsFirst would say. Both references are tested
        // again before the second call because callbacks run in between.
        if (trigger != null && visitor != null) TellTriggerSide(trigger, visitor, news);
        if (trigger != null && visitor != null) TellTriggerSide(visitor, trigger, news);
    }

    static void TellSide(ContactPair pair, News news, Collider own, Collider other, float sign)
    {
        // The points lie on this method's stack, so the span in the contact is valid only during
        // the callbacks.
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
        TellObject(first, news, contact);
        // A collider on the same object as its body would otherwise be told twice.
        if (!ReferenceEquals(first, own.Owner)) TellObject(own.Owner, news, contact);
    }

    static void TellTriggerSide(Collider own, Collider other, News news)
    {
        var first = ReceiverOf(own);
        TellObject(first, news, other);
        if (!ReferenceEquals(first, own.Owner)) TellObject(own.Owner, news, other);
    }

    static SceneObject ReceiverOf(Collider collider)
    {
        var home = collider.Home;
        return home == null ? collider.Owner : home.Node;
    }

    // Callbacks may add and remove components, so these loops look at the list anew each time.

    static void TellObject(SceneObject receiver, News news, in Contact contact)
    {
        for (int i = 0; i < receiver.Components.Length; i++)
        {
            var component = receiver.Components[i];
            if (!component.IsRunning || component.IsDestroyed) continue;
            // Catching per component lets the remaining components, and the other side, still hear
            // the event after one callback throws.
            try
            {
                if (news == News.Begin) component.OnContactBegin(contact);
                else if (news == News.Stay) component.OnContactStay(contact);
                else component.OnContactEnd(contact);
            }
            catch (Exception e) { EngineLog.CallbackFailed(component, "OnContact" + news, e); }
        }
    }

    static void TellObject(SceneObject receiver, News news, Collider other)
    {
        for (int i = 0; i < receiver.Components.Length; i++)
        {
            var component = receiver.Components[i];
            if (!component.IsRunning || component.IsDestroyed) continue;
            try
            {
                if (news == News.Begin) component.OnTriggerEnter(other);
                else if (news == News.Stay) component.OnTriggerStay(other);
                else component.OnTriggerExit(other);
            }
            catch (Exception e)
            {
                // Trigger callbacks are named differently from News: Begin is logged as
                // OnTriggerEnter and End as OnTriggerExit.
                string end = news == News.Begin ? "Enter" : news == News.Stay ? "Stay" : "Exit";
                EngineLog.CallbackFailed(component, "OnTrigger" + end, e);
            }
        }
    }
}
