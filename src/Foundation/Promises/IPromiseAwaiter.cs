using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>Marks the awaiters of promises, as opposed to those of tasks and other awaitables.</summary>
interface IPromiseAwaiter : ICriticalNotifyCompletion;
