using Engine.Loop;

namespace Core.UI;

/// <summary>Shows the hint of level 1. Input is locked for a moment; the next shot or booster takes the hint away.</summary>
public sealed class TutorialController : Component
{
    /// <summary>The first one belongs to level 1.</summary>
    [Authored] List<SceneObject> m_tutorials = [];

    [Authored] float m_inputLockSeconds = 0.5f;

    double m_inputUnlockTime;

    public static TutorialController? Instance { get; private set; }

    public bool isTutorialActive { get; private set; }

    /// <summary>-1 for a level without a tutorial.</summary>
    public int currentTutorialIndex { get; private set; } = -1;

    public bool IsInputLocked => isTutorialActive && Time.UnscaledNow < m_inputUnlockTime;

    bool HasTutorial => currentTutorialIndex >= 0 && currentTutorialIndex < m_tutorials.Count;

    public override void OnCreate() => Instance = this;

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    public void TryShowTutorial(int levelIndex)
    {
        CloseActiveTutorial();
        GetTutorialObjectIndex(levelIndex);
        if (!HasTutorial) return;
        m_tutorials[currentTutorialIndex].SetActive(true);
        isTutorialActive = true;
        m_inputUnlockTime = Time.UnscaledNow + m_inputLockSeconds;
    }

    public void HideTutorial()
    {
        if (!IsInputLocked) CloseActiveTutorial();
    }

    public void CloseActiveTutorial()
    {
        if (isTutorialActive && HasTutorial) m_tutorials[currentTutorialIndex].SetActive(false);
        isTutorialActive = false;
    }

    public int GetTutorialObjectIndex(int levelIndex) => currentTutorialIndex = levelIndex == 1 ? 0 : -1;
}
