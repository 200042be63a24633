namespace Foundation;

/// <summary>When an entry of the keychain can be read.</summary>
public enum KeychainAccessibility
{
    AfterFirstUnlock = 0,
    AfterFirstUnlockThisDeviceOnly = 1,
    WhenUnlocked = 2,
    WhenUnlockedThisDeviceOnly = 3,
}
