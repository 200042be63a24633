/*
 * Keeps parameter values as doubles in an array indexed like the controller's parameters. Each
 * setter ends in the private Set, which looks the index up by hash and writes there, with switches
 * and triggers stored as 1 or 0. Setters that take a name hash it on each call and pass it along
 * only for the warning.
 */
using Engine.Logging;

namespace Engine.Animation;

/// <summary>The parameters that code sets.</summary>
public sealed partial class Animator
{
    double[] m_parameters = [];

    public bool HasParameter(string name) => HasParameter(HashOf(name));

    public bool HasParameter(int hash) => m_controller != null && m_controller.IndexOf(hash) >= 0;

    public void SetTrigger(string name) => Set(HashOf(name), 1, name);

    public void SetTrigger(int hash) => Set(hash, 1);

    public void ResetTrigger(string name) => Set(HashOf(name), 0, name);

    public void ResetTrigger(int hash) => Set(hash, 0);

    public void SetBool(string name, bool value) => Set(HashOf(name), value ? 1 : 0, name);

    public void SetBool(int hash, bool value) => Set(hash, value ? 1 : 0);

    public void SetInteger(string name, int value) => Set(HashOf(name), value, name);

    public void SetInteger(int hash, int value) => Set(hash, value);

    public void SetFloat(string name, float value) => Set(HashOf(name), value, name);

    public void SetFloat(int hash, float value) => Set(hash, value);

    void Set(int hash, double value, string? name = null)
    {
        ThrowIfDead();
        EnsureLayers();
        // Without a controller the index is -1, as for an unknown hash: nothing is written and a
        // warning is logged.
        int index = m_controller != null ? m_controller.IndexOf(hash) : -1;
        if (index >= 0) m_parameters[index] = value;
        else EngineLog.Warning($"The animator of {Owner.Name} has no parameter {name ?? hash.ToString()}.", this);
    }
}
