namespace Foundation;

/// <summary>Calls an action once a period, also for each of several periods that one long frame spans.</summary>
public sealed class TimedAction
{
    public TimedAction(Action action, float countdown, float period)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(period);
        Action = action;
        Countdown = countdown;
        Period = period;
    }

    public Action Action { get; }

    public float Countdown { get; private set; }

    public float Period { get; }

    public void Update(float dt)
    {
        Countdown -= dt;
        while (Countdown < 0)
        {
            Countdown += Period;
            Action();
        }
    }

    public void ResetToPeriod() => Countdown = Period;
}
