/*
 * Keeps a list of distinct activators and raises an event only when that list stops being empty or
 * becomes empty again. Adding A and B and then removing A raises OnActivated once; removing B
 * raises OnDeactivated.
 */
namespace Foundation;

/// <summary>
/// A reference-counted switch, such as for the loading screen: on with the first request, off when the last is released.
/// </summary>
public sealed class MultiActivationTrigger : DataAsset
{
    const int ActivatorRequirement = 1;

    readonly List<object> m_activators = new(8);

    [Authored] public AuthoredEvent<object> OnActivated { get; } = new();

    [Authored] public AuthoredEvent<object> OnDeactivated { get; } = new();

    public bool IsActivated => m_activators.Count >= ActivatorRequirement;

    public void AddActivator(object activator)
    {
        // A second entry would need a second removal, so a repeated request is only logged.
        if (m_activators.Contains(activator))
        {
            Log.Message($"Duplicate loading screen activator addition ({activator.GetType().FullName})");
            return;
        }

        m_activators.Add(activator);
        // Tests for equality, so that further activators don't raise the event again.
        if (m_activators.Count == ActivatorRequirement) OnActivated.Invoke(this);
    }

    public void RemoveActivator(object activator)
    {
        // Remove has already shortened the list when IsActivated is read in the last branch.
        if (m_activators.Count == 0) Log.Message("No loading screen activators exist");
        else if (!m_activators.Remove(activator))
            Log.Message($"Duplicate loading screen activator removal ({activator.GetType().FullName})");
        else if (!IsActivated) OnDeactivated.Invoke(this);
    }
}
