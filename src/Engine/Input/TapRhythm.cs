using System.Numerics;
using Engine.Loop;

namespace Engine.Input;

/// <summary>The last tap, and how often somebody taps who goes on and on at one place, whatever comes up there.</summary>
/// <param name="Place">Of the last tap, in window pixels.</param>
/// <param name="Start">When it began, as in <see cref="Time.UnscaledNow"/>.</param>
/// <param name="Pause">Seconds from the tap before; 0 if that was elsewhere, or long before.</param>
public readonly record struct TapRhythm(Vector2 Place, double Start, double Pause)
{
    /// <summary>Taps that are further apart, in seconds, are each meant.</summary>
    const double LongestPause = 1.3;

    /// <summary>Whoever taps on is back within so many times the last pause.</summary>
    const double Unevenness = 1.5;

    /// <summary>How far apart taps at one place are at most, as a share of the window's height.</summary>
    const float Spread = 0.1f;

    public double SecondsSince => Time.UnscaledNow - Start;

    /// <summary>The seconds without a tap that show that the player has stopped; 0 if they have passed already.</summary>
    public double SecondsToStop => SecondsSince < Pause * Unevenness ? Pause * Unevenness : 0;

    public TapRhythm Next(Vector2 place)
    {
        bool goesOn = SecondsSince < LongestPause && Vector2.Distance(place, Place) < Spread * Screen.Height;
        return new TapRhythm(place, Time.UnscaledNow, goesOn ? SecondsSince : 0);
    }
}
