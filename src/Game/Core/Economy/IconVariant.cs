/*
 * Selects the icon that EconomyService.GetIcon returns, Normal unless told otherwise.
 */
namespace Core.Economy;

public enum IconVariant
{
    Normal = 0,
    Small = 1,
    Outlined = 2,
}
