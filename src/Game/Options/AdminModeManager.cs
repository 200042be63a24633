using Engine.Input;
using Engine.Maths;
using Foundation.Haptics;

namespace Core.Options;

/// <summary>
/// Watches for the ways into the options panel: F1 in the admin mode, and a build's secret sequence of touches.
/// </summary>
public sealed class AdminModeManager : Service<AdminModeManager>
{
    const int CellsAcross = 3;

    /// <summary>This many touches can be right by chance; later ones are confirmed by a vibration.</summary>
    const int SilentTouches = 3;

    int m_index;

    /// <summary>The panel's entry code, four digits; empty for none.</summary>
    [Authored] public string Pin { get; set; } = "";

    /// <summary>
    /// Ninths of the screen in reading order, 0 to 8. Touched one after the other they flip the mode; empty for none.
    /// </summary>
    [Authored] public List<int> AreasToTouch { get; set; } = [];

    public static Area ConvertToScreenRect(int cell)
    {
        var size = Screen.Size / CellsAcross;
        return new Area(size.X * (cell % CellsAcross), size.Y * (CellsAcross - 1 - cell / CellsAcross), size.X, size.Y);
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        DebugOptions.OnStartup();
        AdminMode.RestoreFromPrefs();
    }

    public override void OnUpdate()
    {
        if (AdminMode.IsEnabled && PlayerInput.WasPressed(Key.F1)) AdminMode.TogglePanel();
        if (AreasToTouch.Count > 0 && PlayerInput.Touches is [{ Phase: TouchPhase.Began } touch, ..]) Follow(touch);
    }

    void Follow(Touch touch)
    {
        if (!ConvertToScreenRect(AreasToTouch[m_index]).Contains(touch.Position))
        {
            m_index = 0;
            return;
        }

        if (m_index++ >= SilentTouches) TalvenVibration.VibrateDebug();
        Log.Message($"AdminMode: {m_index}/{AreasToTouch.Count}");
        if (m_index < AreasToTouch.Count) return;
        m_index = 0;
        TalvenVibration.VibrateRepeating(VibrationPreset.DebugPreset, 3, TalvenVibration.LONG_INTERVAL);
        AdminMode.IsEnabled = !AdminMode.IsEnabled;
    }
}
