using Core.Lives;
using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>Says what a level that isn't won costs: a row of hearts, the broken one among them, and a sentence.</summary>
public sealed class LifeCostView : Component
{
    /// <summary>Shows what leaving would cost, rather than what the loss has cost.</summary>
    [Authored] bool m_isWarning;

    /// <summary>Cloned once for each life that a player can have.</summary>
    [Authored] Image m_heartTemplate = null!;

    [Authored] Sprite m_fullHeart = null!, m_brokenHeart = null!, m_emptyHeart = null!, m_endlessSign = null!;

    /// <summary>The first list is active when a life is lost, the second when none is, the third once there are more again.</summary>
    [Authored] List<SceneObject> m_whenPaid = [], m_whenFree = [], m_whenMended = [];

    readonly List<Image> m_hearts = [];

    /// <summary>The lives that were left when the view opened; the broken heart mends once there are more.</summary>
    int m_livesAtOpen;

    static LifeService Lives => LifeService.Instance;

    bool CostsLife => m_isWarning ? Lives.LivesEnabled && !Lives.HasUnlimited : Lives.LifeLostThisAttempt;

    public override void OnEnable()
    {
        m_livesAtOpen = Lives.Lives;
        Lives.LivesChanged += Refresh;
        Refresh();
    }

    public override void OnDisable() => Lives.LivesChanged -= Refresh;

    void Refresh()
    {
        bool isMended = CostsLife && !m_isWarning && Lives.Lives > m_livesAtOpen;
        foreach (var part in m_whenMended) part.SetActive(isMended);
        foreach (var part in m_whenPaid) part.SetActive(CostsLife && !isMended);
        foreach (var part in m_whenFree) part.SetActive(!CostsLife);
        bool isEndless = Lives.HasUnlimited || !Lives.LivesEnabled;
        int shown = Lives.MaxLives;
        int broken = !CostsLife ? -1 : m_isWarning ? Lives.Lives - 1 : isMended ? -1 : Lives.Lives;
        while (m_hearts.Count < shown) m_hearts.Add(m_heartTemplate.Owner.Clone(m_heartTemplate.Owner.Parent).Get<Image>()!);
        for (int i = 0; i < m_hearts.Count; i++)
        {
            m_hearts[i].Owner.SetActive(i < shown);
            if (isEndless) m_hearts[i].Sprite = i == shown / 2 ? m_endlessSign : m_fullHeart;
            else m_hearts[i].Sprite = i == broken ? m_brokenHeart : i < Lives.Lives ? m_fullHeart : m_emptyHeart;
        }
    }
}
