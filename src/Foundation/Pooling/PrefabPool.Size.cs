using Engine.Objects;

namespace Foundation;

/// <summary>The pool's capacity, and when instances are created.</summary>
public sealed partial class PrefabPool
{
    /// <summary>Instances made when the pool is created.</summary>
    [Authored] public int MinCapacity { get; internal set; }

    /// <summary>Instances that survive a shortage of memory. More can be rented at any time.</summary>
    [Authored] public int MaxCapacity { get; internal set; }

    /// <summary>Show new instances once at the scene's start, so that their first use doesn't cost a frame.</summary>
    [Authored] public bool WarmUpOnAwake { get; set; }

    /// <summary>Warm up all of them instead of one.</summary>
    [Authored] public bool WarmUpAllInstances { get; set; } = true;

    /// <summary>Makes instances ahead of their use.</summary>
    public void AddNew(int count = 1)
    {
        for (int i = 0; i < count; i++)
        {
            var instance = CloneTemplate();
            instance.Prepare(this, Template);
            if (WarmUpAllInstances) instance.WarmUp();
            m_objects.Add(instance);
            m_allObjects.Add(instance);
        }
    }

    /// <summary>Destroys free instances beyond <see cref="MaxCapacity"/>, the longest unused first.</summary>
    /// <returns>How many.</returns>
    public int Truncate()
    {
        ForgetDestroyed();
        int excess = m_allObjects.Count - MaxCapacity;
        if (excess <= 0) return 0;
        if (excess > m_objects.Count)
        {
            Log.Error(Describe($"Truncating {Owner.Name} by {excess} would result in truncating items in use. " +
                $"Removing all items that are not in use ({m_objects.Count})."), this);
            excess = m_objects.Count;
        }

        for (int i = 0; i < excess; i++) m_objects[i].Owner.Destroy();
        ForgetDestroyed();
        return excess;
    }

    void Open()
    {
        RegisterPool(Template, this);
        MinCapacity = Scale(MinCapacity);
        MaxCapacity = Math.Max(MinCapacity, Scale(MaxCapacity));
        AddNew(MinCapacity);

        static int Scale(int capacity) => Math.Max(0, (int)MathF.Round(capacity * CapacityMultiplier));
    }

    PoolObject CloneTemplate()
    {
        // A prewarmed copy must stay inactive, and silent, until it is rented.
        var original = Template.Owner;
        bool makesHidden = Template.HidesWholeObject && original.ActiveSelf && original.Scene == null;
        if (makesHidden) original.SetActive(false);
        var instance = Template.Clone(InstanceParent);
        if (makesHidden) original.SetActive(true);
        if (Template.AutoSetActive) instance.SetActive(false);
        return instance;
    }

    void WarmUp()
    {
        int count = WarmUpAllInstances ? m_objects.Count : Math.Min(1, m_objects.Count);
        for (int i = 0; i < count; i++)
        {
            bool wasActive = m_objects[i].GetActive();
            m_objects[i].SetActive(true);
            m_objects[i].SetActive(wasActive);
            m_objects[i].WarmUp();
        }
    }

    int ForgetDestroyed()
    {
        m_objects.RemoveAll(static o => o == null);
        return m_allObjects.RemoveAll(static o => o == null);
    }
}
