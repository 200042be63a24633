using System.Numerics;
using Engine.Logging;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>Hit testing: finds the foremost graphic under a touch that no group, gate, mask or filter excludes.</summary>
static class TouchTest
{
    static readonly List<Graphic> s_hits = [];

    public static Graphic? Find(Vector2 screenPoint)
    {
        s_hits.Clear();
        Canvases.FindTouched(screenPoint, s_hits);
        foreach (var graphic in s_hits)
        {
            if (Takes(graphic.Owner, screenPoint)) return graphic;
        }

        return null;
    }

    static bool Takes(SceneObject o, Vector2 screenPoint)
    {
        bool isGateKnown = false, isLifted = false;
        for (SceneObject? at = o; at != null; at = at.Parent)
        {
            foreach (var component in at.Components)
            {
                if (component is TouchGate && !isGateKnown)
                {
                    if (!component.Enabled) return false;
                    isGateKnown = true;
                }
                else if (!isLifted && component is ITouchFilter filter && component.IsActiveAndEnabled)
                {
                    if (!Takes(filter, screenPoint)) return false;
                }
            }

            // A canvas with its own sorting isn't clipped by the masks above it.
            var canvas = at.Get<Canvas>();
            if (canvas != null && canvas.OverrideSorting) isLifted = true;
            if (isLifted && isGateKnown) break;
        }

        return true;
    }

    /// <summary>One that fails rejects nothing.</summary>
    static bool Takes(ITouchFilter filter, Vector2 screenPoint)
    {
        try { return filter.TakesTouch(screenPoint); }
        catch (Exception e)
        {
            EngineLog.CallbackFailed(filter, nameof(filter.TakesTouch), e);
            return true;
        }
    }
}

/// <summary>
/// Lets the graphics below it receive touches while it is enabled, and blocks them while it is disabled. The nearest gate above a
/// graphic decides; without one, touches are received.
/// </summary>
public sealed class TouchGate : Component;
