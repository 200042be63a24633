using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>Waits for a promise, and not for a task or the like.</summary>
interface IPromiseAwaiter : ICriticalNotifyCompletion;
