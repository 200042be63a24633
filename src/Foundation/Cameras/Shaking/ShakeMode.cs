/*
 * Grades a shake in four steps; an unset value is None.
 */
namespace Foundation.Cameras;

public enum ShakeMode
{
    None,
    Tiny,
    Medium,
    Epic,
}
