using Core.AssetPacks;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>
/// Shows the cards of the events at stake, side by side under a headline. One whose round ends meanwhile takes its card away, and the
/// last one the whole warning.
/// </summary>
public sealed class EventWarningGroup : Component
{
    readonly List<(IEventAtStake Event, SceneObject Card)> m_spawned = [];

    /// <summary>Has the layout for the cards.</summary>
    [Authored] SceneObject m_cards = null!;

    [Authored] LocalizedText m_mainText = null!;

    string? m_authoredKey;
    Popup m_popup = null!;

    public override void OnEnable()
    {
        m_popup = Owner.GetAbove<Popup>()!;
        var service = EventWarningService.Instance;
        foreach (var type in service.CurrentEvents)
        {
            var entry = service.Config.GetEntry(type);
            var card = entry != null ? CDNAssetService.Instance.InstantiateAssetBlocking(entry.Prefab, m_cards) : null;
            if (card != null) m_spawned.Add((EventWarningService.Find(type)!, card));
        }

        ShowHeadline();
    }

    public override void OnDisable()
    {
        foreach (var (_, card) in m_spawned) card.Destroy();
        m_spawned.Clear();
    }

    /// <summary>A warning that has been answered stays as it is while it closes.</summary>
    public override void OnUpdate()
    {
        if (m_popup.IsClosing) return;
        if (TakeAwayEnded()) ShowHeadline();
        if (m_spawned.Count == 0) EventWarningService.Instance.EndWarning();
    }

    bool TakeAwayEnded()
    {
        int before = m_spawned.Count;
        for (int i = before - 1; i >= 0; i--)
        {
            if (m_spawned[i].Event.IsAtStake) continue;
            m_spawned[i].Card.Destroy();
            m_spawned.RemoveAt(i);
        }

        return m_spawned.Count < before;
    }

    void ShowHeadline()
    {
        m_authoredKey ??= m_mainText.Key;
        var alone = m_spawned.Count == 1 ? m_spawned[0].Card.GetBelow<EventWarningInfo>(includeInactive: true) : null;
        m_mainText.Key = alone != null && alone.LocalizationKey.Length > 0 ? alone.LocalizationKey : m_authoredKey;
    }
}

/// <summary>Base of an event's card in the warning. A card fills itself when it is switched on.</summary>
public class EventWarningInfo : Component
{
    /// <summary>The string key of the headline, used when this card is the only one.</summary>
    [Authored] public string LocalizationKey { get; set; } = "";
}
