/*
 * Decides at which end the first row lies and positions start.
 */
namespace Foundation.UIComponents;

public enum ScrollOrientation
{
    BottomUp = 0,
    TopDown = 1,
}
