using Core.Boosters;
using Core.Events;
using Core.LiveOps;
using Core.Lives;
using Core.Texts;
using Engine.Content;
using Engine.Languages;
using Engine.UI;

namespace Core.UI;

/// <summary>The popup before a level: its number, the events that run beside it, the boosters to take along, and Play.</summary>
public sealed class PlayPopup : Popup
{
    [Authored] List<Text> m_headerText = [];

    /// <summary>The events that have a page here.</summary>
    [Authored] List<PlayPopupPage> m_pages = [];

    /// <summary>The carousel's content.</summary>
    [Authored] SceneObject m_pageParent = null!;

    readonly Dictionary<PlayPopupPage, SceneObject> m_builtPages = [];
    bool m_isStarting;

    /// <summary>A won level opened the popup, so there is no menu behind it. Opening it clears this.</summary>
    public bool IsFromLevel { get; set; }

    [Callable]
    public void StartGame()
    {
        if (m_isStarting || UIController.Instance == null) return;
        if (!LifeService.Instance.CanPlay)
        {
            UIController.Instance.ShowAddLives(true);
            return;
        }

        m_isStarting = true;
        UIController.Instance.StartLevel(IsFromLevel, showLoadingScreen: true);
        Service.EventManager.SendEvent(new LevelPlayPopupActionButtonClickedEvent());
    }

    [Callable]
    public void Exit()
    {
        if (m_isStarting) return;
        BoosterManager.ClearPreLevelArmed();
        Service.EventManager.SendEvent(new LevelPlayPopupExitButtonClickedEvent());
        if (IsFromLevel && UIController.Instance != null) UIController.Instance.ReturnToMainMenu();
        else Close();
    }

    protected override void OnOpen()
    {
        IsFromLevel = m_isStarting = false;
        WriteHeader(null);
        Localization.SelectedLocaleChanged += WriteHeader;
        foreach (var page in m_pages) RefreshPage(page);
        LoadingScreen.PrepareNext();
        Service.EventManager.SendEvent(new LevelPlayPopupShownEvent());
    }

    protected override void OnClosed()
    {
        Localization.SelectedLocaleChanged -= WriteHeader;

        // Closed from outside, as by a reset of the save, it would leave the queue paused for good.
        MainSequenceService.Instance.Resume();
    }

    void WriteHeader(Locale? locale)
    {
        foreach (var label in m_headerText) label.Value = Loc.LevelHeader(PlayerLevel.Value);
    }

    /// <summary>A page that can't be built is left out; one that was built is reused.</summary>
    void RefreshPage(PlayPopupPage page)
    {
        if (!m_builtPages.TryGetValue(page, out var built))
        {
            var template = page.ShouldBuild ? Assets.Find<SceneObject>(page.Template.Key) : null;
            if (template == null) return;
            m_builtPages[page] = built = template.Clone(m_pageParent);
        }

        page.Refresh(built);
    }
}
