using Core.AssetPacks;
using Engine.Content;
using Engine.Drawing;

namespace Core.LiveOps.Journey;

/// <summary>
/// Puts the selected background on the menu. An artwork that arrives late is swapped in while the menu is hidden.
/// </summary>
public sealed class MetaBackgroundView : Component
{
    const float RetryDelaySeconds = 5;

    [Authored] SpriteRenderer m_image = null!;

    /// <summary>Ships with the game; it is loaded only if the selected artwork can't be.</summary>
    [Authored] AssetReference<Sprite> m_fallbackSprite = null!;

    /// <summary>The parent of what moves in the picture.</summary>
    [Authored] SceneObject m_lifeRoot = null!;

    SceneObject? m_life;

    /// <summary>Empty while the fallback or an earlier selection is shown.</summary>
    string m_appliedId = "";

    bool m_isCatchingUp;

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    public static bool IsOnScreen() => UIController.Instance == null || UIController.Instance.MainUI.IsActive;

    public override void OnEnable()
    {
        Backgrounds.SelectionChanged += Apply;
        Apply(Backgrounds.SelectedId);
    }

    public override void OnDisable() => Backgrounds.SelectionChanged -= Apply;

    void Apply(string id)
    {
        if (id.Length == 0)
        {
            ShowFallback();
        }
        else if (id == m_appliedId)
        {
            Backgrounds.NotifyActive(id); // a replaced save makes the service forget it
        }
        else if (!Backgrounds.IsBigReady(id) || !TryShow(Backgrounds.LoadBig(id), id))
        {
            m_appliedId = "";
            if (m_image.Sprite == null) ShowFallback();
            if (!m_isCatchingUp) CatchUpAsync().Forget();
        }
    }

    async Promise CatchUpAsync()
    {
        m_isCatchingUp = true;
        try
        {
            while (this != null && Owner.IsActive && Backgrounds.SelectedId is { Length: > 0 } id && id != m_appliedId)
            {
                if (!await FetchAndShowAsync(id)) await Promise.Wait(RetryDelaySeconds);
            }
        }
        finally { m_isCatchingUp = false; }
    }

    /// <returns>False if the artwork can't be had now; true also if it is no longer wanted.</returns>
    async Promise<bool> FetchAndShowAsync(string id)
    {
        if (!await Backgrounds.EnsureBigDownloadedAsync(id)) return false;
        await Promise.WaitUntil(() => this == null || !IsOnScreen());
        if (!IsWanted()) return true;
        var artwork = await Backgrounds.LoadBigAsync(id);
        return !IsWanted() || TryShow(artwork, id);

        bool IsWanted() => this != null && Backgrounds.SelectedId == id;
    }

    void ShowFallback() => TryShow(Assets.Load<Sprite>(m_fallbackSprite.Key), "");

    bool TryShow(Sprite? artwork, string id)
    {
        if (artwork == null) return false;
        (m_image.Sprite, m_appliedId) = (artwork, id);
        Backgrounds.NotifyActive(id);
        ShowLife(Backgrounds.ActiveId);
        return true;
    }

    void ShowLife(string id)
    {
        if (m_life != null)
        {
            m_life.SetActive(false); // ends its motions while their objects still exist
            m_life.Destroy();
        }

        m_life = Backgrounds.Catalog.TryGet(id, out var entry) && entry.Life != null
            ? CDNAssetService.Instance.InstantiateAssetBlocking(entry.Life, m_lifeRoot)
            : null;
    }
}
