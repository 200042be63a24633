using System.Numerics;
using Core.Events;
using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>The number of balls that the running level has left.</summary>
public sealed class MoveCounterView : Component, IEventHandler<ChangeEvent<int>>
{
    [Authored] IntVariable m_remainingMovesVariable = null!;
    [Authored] Text m_moveText = null!;

    /// <summary>With so few balls left each one counts: the counter changes its look, and the number swells at each shot.</summary>
    [Authored] int m_fewMoves = 3;

    [Authored] TextStyle? m_fewMovesStyle;
    [Authored] Image? m_plate;
    [Authored] Sprite? m_fewMovesPlate;
    [Authored] float m_shotSwelling = 1.5f;

    /// <summary>Runs while the last ball is loaded.</summary>
    [Authored] IdleMotion? m_lastMoveBreath;

    int m_updateHolds, m_shownMoves;
    TextStyle? m_plainStyle;
    Sprite? m_plainPlate;

    /// <summary>The counter that was created last.</summary>
    public static MoveCounterView? Instance { get; private set; }

    public override void OnCreate()
    {
        Instance = this;
        m_plainStyle = m_moveText.Style;
        if (m_plate != null) m_plainPlate = m_plate.Sprite;
        m_remainingMovesVariable.AddValueChangedListener(this);
    }

    public override void OnStart() => UpdateMovesText();

    public override void OnDestroy() => m_remainingMovesVariable.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<int> evt) => UpdateMovesText();

    public void UpdateMovesText()
    {
        if (m_updateHolds > 0) return;
        int moves = m_remainingMovesVariable.Value;
        bool isShot = moves == m_shownMoves - 1, areFew = moves <= m_fewMoves;
        m_shownMoves = moves;
        m_moveText.Value = moves.ToString();
        if (m_fewMovesStyle != null) m_moveText.Style = areFew ? m_fewMovesStyle : m_plainStyle;
        if (m_plate != null) m_plate.Sprite = areFew ? m_fewMovesPlate : m_plainPlate;
        if (m_lastMoveBreath != null) m_lastMoveBreath.Enabled = moves == 1;
        if (isShot && areFew) Swell(m_moveText.Owner);
    }

    void Swell(SceneObject number)
    {
        number.LocalScale = new Vector3(m_shotSwelling);
        number.JTScale(Vector3.One, 0.45f, JTEase.OutBack);
    }

    /// <summary>Keeps the old number while new balls are still flying here. Holds nest.</summary>
    public void HoldUpdates() => m_updateHolds++;

    public void ReleaseUpdates()
    {
        m_updateHolds = Math.Max(m_updateHolds - 1, 0);
        UpdateMovesText();
    }

    [Callable]
    public void OpenShop() => Service.EventManager.SendEvent(new ShopOpenRequestEvent());
}
