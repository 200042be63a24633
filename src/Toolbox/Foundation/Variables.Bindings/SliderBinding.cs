/*
 * Binds a slider to an int, float or bool variable in both directions. Follow subscribes to the
 * variable and shows it, and its change events lead back to Show; the slider's Changed event leads
 * to Write, which stores the position. The variable's type is tested separately in Follow, Leave,
 * Show and Write, so a further kind of variable needs a branch in each.
 */
using System.Globalization;
using Engine.UI;
using Engine.UI.Widgets;

namespace Foundation;

/// <summary>A slider that shows and changes a number or a switch, with its name and value beside it.</summary>
public sealed class SliderBinding : Component,
    IEventHandler<ChangeEvent<int>>, IEventHandler<ChangeEvent<float>>, IEventHandler<ChangeEvent<bool>>
{
    [Authored] Slider m_slider = null!;
    [Authored] Text? m_nameLabel;
    [Authored] Text? m_valueLabel;
    [Authored] Variable? m_variable;

    /// <summary>The slider is being set, not moved: fitting it to a range must not change the variable.</summary>
    bool m_isShowing;

    public override void OnCreate()
    {
        m_slider.Changed.Add(Write);
        Follow();
    }

    public override void OnDestroy() => Leave();

    public void SetVariable(Variable variable)
    {
        // Must come before the assignment, since Leave unsubscribes from whatever m_variable
        // holds.
        Leave();
        m_variable = variable;
        Follow();
    }

    public void OnEventReceived(ref ChangeEvent<int> evt) => Show();

    public void OnEventReceived(ref ChangeEvent<float> evt) => Show();

    public void OnEventReceived(ref ChangeEvent<bool> evt) => Show();

    void Follow()
    {
        // Without a variable the slider and labels keep what they showed.
        if (m_variable == null) return;
        if (m_variable is IntVariable whole) whole.AddValueChangedListener(this);
        else if (m_variable is FloatVariable number) number.AddValueChangedListener(this);
        else if (m_variable is BoolVariable flag) flag.AddValueChangedListener(this);
        if (m_nameLabel != null) m_nameLabel.Value = m_variable.DisplayName == "" ? m_variable.Name : m_variable.DisplayName;
        Show();
    }

    void Leave()
    {
        if (m_variable == null) return;
        if (m_variable is IntVariable whole) whole.RemoveValueChangedListener(this);
        else if (m_variable is FloatVariable number) number.RemoveValueChangedListener(this);
        else if (m_variable is BoolVariable flag) flag.RemoveValueChangedListener(this);
    }

    void Show()
    {
        if (m_variable is IntVariable whole)
            Show(whole.Min, whole.Max, wholeNumbers: true, whole.Value, whole.Value.ToString(CultureInfo.InvariantCulture));
        else if (m_variable is FloatVariable number)
            Show(number.Min, number.Max, wholeNumbers: false, number.Value,
                number.Value.ToString("0.000", CultureInfo.InvariantCulture));
        else if (m_variable is BoolVariable flag) Show(0, 1, wholeNumbers: true, flag.Value ? 1 : 0, flag.Value.ToString());
    }

    void Show(float min, float max, bool wholeNumbers, float value, string text)
    {
        // When a slider at 80 gets a variable with the range 0 to 1, setting Max may pull it to 1
        // and raise Changed. The flag makes Write drop that 1, and the variable's real value is
        // set afterwards.
        m_isShowing = true;
        m_slider.WholeNumbers = wholeNumbers;
        m_slider.Min = min;
        m_slider.Max = max;
        m_slider.SetWithoutNotify(value);
        if (m_valueLabel != null) m_valueLabel.Value = text;
        m_isShowing = false;
    }

    /// <summary>
    /// For a switch, positions above 0.5 mean on; 0.5 itself means off.
    /// </summary>
    void Write(float value)
    {
        if (m_isShowing) return;
        if (m_variable is IntVariable whole) whole.SetValue(value);
        else if (m_variable is FloatVariable number) number.Value = value;
        else if (m_variable is BoolVariable flag) flag.Value = value > 0.5f;
    }
}
