/*
 * Goes through the types of the given assemblies on a background thread and has the runtime
 * compile their methods and constructors before the first call, then runs the MusicXML notation's
 * own warm-up.
 */
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vesk.Desktop;

/// <summary>Has the app's code compiled on a spare core, so that no screen stalls when it opens for the first time.</summary>
static class WarmUp
{
    const int FewestCores = 3;

    const BindingFlags Declared = BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.NonPublic
        | BindingFlags.Instance | BindingFlags.Static;

    public static void Begin(params Assembly[] assemblies)
    {
        // On one or two cores nothing happens here, and methods compile when first called.
        if (Environment.ProcessorCount >= FewestCores)
            new Thread(() => Run(assemblies)) { IsBackground = true, Name = "Warm-up" }.Start();
    }

    static void Run(Assembly[] assemblies)
    {
        Array.ForEach(assemblies, Compile);
        App.Notation.MusicXML.WarmUp();
    }

    static void Compile(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes().Where(type => !type.ContainsGenericParameters))
        {
            foreach (var method in type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared)))
            {
                // Abstract and external methods have no body to compile, and open generic ones
                // lack their type arguments.
                if (method is { IsAbstract: false, ContainsGenericParameters: false } && method.GetMethodBody() is not null)
                    RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    }
}
