using Core.AssetPacks;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>Shows the cards of the events at stake, side by side under a headline, for as long as its popup is open.</summary>
public sealed class EventWarningGroup : Component
{
    readonly List<SceneObject> m_spawned = [];

    /// <summary>Has the layout for the cards.</summary>
    [Authored] SceneObject m_cards = null!;

    [Authored] LocalizedText m_mainText = null!;

    string? m_authoredKey;

    public override void OnEnable()
    {
        var service = EventWarningService.Instance;
        foreach (var type in service.CurrentEvents)
        {
            var entry = service.Config.GetEntry(type);
            var card = entry != null ? CDNAssetService.Instance.InstantiateAssetBlocking(entry.Prefab, m_cards) : null;
            if (card != null) m_spawned.Add(card);
        }

        m_authoredKey ??= m_mainText.Key;
        var alone = m_spawned.Count == 1 ? m_spawned[0].GetBelow<EventWarningInfo>(includeInactive: true) : null;
        m_mainText.Key = alone != null && alone.LocalizationKey.Length > 0 ? alone.LocalizationKey : m_authoredKey;
    }

    public override void OnDisable()
    {
        foreach (var card in m_spawned) card.Destroy();
        m_spawned.Clear();
    }
}

/// <summary>Base of an event's card in the warning. A card fills itself when it is switched on.</summary>
public class EventWarningInfo : Component
{
    /// <summary>The string key of the headline, used when this card is the only one.</summary>
    [Authored] public string LocalizationKey { get; set; } = "";
}
