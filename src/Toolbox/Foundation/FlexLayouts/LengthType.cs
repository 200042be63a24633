/*
 * Decides whether Length.GetValue returns its value unchanged or scales it: 50 percent of 200
 * gives 100.
 */
namespace Foundation.FlexLayouts;

public enum LengthType
{
    Pixels = 0,
    Percent = 1,
}
