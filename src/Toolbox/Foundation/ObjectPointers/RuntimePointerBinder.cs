namespace Foundation;

/// <summary>Publishes an object of its scene under the name of an <see cref="AssetPointer"/>.</summary>
public sealed class RuntimePointerBinder : Component
{
    [Authored] AssetPointerSO m_pointerAsset = null!;
    [Authored] EngineObject m_objectToBind = null!;

    /// <summary>Hide the object until its user shows it. Only for components.</summary>
    [Authored] bool m_deactivateObject;

    public override void OnCreate()
    {
        m_pointerAsset.SetValue(m_objectToBind);
        if (m_deactivateObject && m_objectToBind is Component component) component.Owner.SetActive(false);
    }
}
