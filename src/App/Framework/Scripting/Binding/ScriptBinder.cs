/*
 * Gives scripts access to .NET objects through one metatable that every wrapper shares. Its
 * handlers unwrap the target, let Split tell a class from an instance, and look up the member by
 * name in ScriptCatalog. Fields and properties are then read or set directly, while methods,
 * constructors and operators go to CallBest. Install adds the classes to the globals, and Function
 * surrounds each handler so that failures reach the script as Lua errors.
 */
using System.Reflection;
using Lua;

namespace Vesk.App.Framework;

/// <summary>Lets the scripts of one environment read, write and call what the <see cref="ScriptCatalog"/> allows.</summary>
sealed partial class ScriptBinder
{
    /// <summary>
    /// Lua's arithmetic events beside the names under which .NET compiles the matching operators.
    /// </summary>
    static readonly (string Event, string Operator)[] Operators =
    [
        ("__add", "op_Addition"), ("__sub", "op_Subtraction"), ("__mul", "op_Multiply"), ("__div", "op_Division"),
    ];

    readonly LuaEnv env;
    readonly LuaTable metatable = new();

    public ScriptBinder(LuaEnv env)
    {
        this.env = env;
        // In Lua this field hides the metatable: getmetatable gives false instead of the handlers
        // below.
        metatable["__metatable"] = false;
        metatable["__index"] = Function("__index", call => call.Return(Read(Target(call), call.GetArgument(1))));
        metatable["__newindex"] = Function("__newindex", Write);
        metatable["__call"] = Function("__call", Construct);
        metatable["__tostring"] = Function("__tostring", call => call.Return(Target(call).ToString() ?? ""));
        // Compares the objects and not their wrappers, so two wrapped structs with the same
        // content are equal.
        metatable["__eq"] = Function("__eq", call =>
            call.Return(Equals(ScriptObject.Unwrap(call.Arguments[0]), ScriptObject.Unwrap(call.Arguments[1]))));
        // Only one operand is passed on, as a surplus argument would make the operator's cost
        // Impossible.
        metatable["__unm"] = Function("__unm", call => Operate(call, "op_UnaryNegation", call.Arguments[..1]));
        foreach (var (name, method) in Operators)
            metatable[name] = Function(name, call => Operate(call, method, call.Arguments));
    }

    /// <summary>
    /// Makes the classes known as globals, each when a script first names it. Since the module of a panel takes the name of
    /// its class, all of them are also in the table "Classes".
    /// </summary>
    public void Install(LuaTable globals)
    {
        var classes = new LuaTable();
        classes.Metatable = new LuaTable
        {
            ["__index"] = Function("__index", call =>
            {
                var key = call.Arguments[1];
                var type = key.Type == LuaValueType.String ? ScriptCatalog.Find(key.Read<string>()) : null;
                // Storing the class in the table means that its next use no longer gets here.
                // Unknown names give nil and are looked up again each time.
                return call.Return(type is null ? LuaValue.Nil : classes[key] = ToLua(new ScriptClass(type)));
            }),
        };
        globals["Classes"] = classes;
        // A missing global is sought in classes, whose own metatable then makes it. A global that
        // a script sets itself hides the class of that name.
        globals.Metatable = new LuaTable { ["__index"] = classes };
    }

    /// <summary>Wraps code of the app so that its failures become script errors that name the calling line.</summary>
    public static LuaFunction Function(string name, Func<LuaFunctionExecutionContext, int> body) => new(name, (call, _) =>
    {
        // Lua errors and cancellations pass through unchanged; of other failures only the message
        // goes on.
        try
        {
            return new ValueTask<int>(body(call));
        }
        catch (Exception failure) when (failure is not (LuaRuntimeException or OperationCanceledException))
        {
            throw new LuaRuntimeException(call.State, failure.Message, 1);
        }
    });

    static object Target(LuaFunctionExecutionContext call) => ScriptObject.Unwrap(call.GetArgument(0))!;

    /// <summary>
    /// A null instance stands for the class itself from here on, and makes the lookups ask for
    /// static members.
    /// </summary>
    static (Type Type, object? Instance) Split(object target) =>
        target is ScriptClass named ? (named.Type, null) : (target.GetType(), target);

    LuaValue Read(object target, LuaValue key)
    {
        var (type, instance) = Split(target);
        var name = key.ToString();
        // Enum values travel as their names, so reading one from its class gives the name back as
        // a string.
        if (instance is null && type.IsEnum && Enum.IsDefined(type, name))
            return name;
        var members = ScriptCatalog.Lookup(type, name, instance is null);
        // The first member decides the kind. For a method the whole array goes on, so that the
        // overload is chosen only when the arguments are known.
        return members.FirstOrDefault() switch
        {
            FieldInfo field => ToLua(field.GetValue(instance)),
            PropertyInfo { GetMethod: { IsPublic: true } getter } => ToLua(Invoke(getter, instance, [])),
            MethodInfo => MethodGroup(members),
            Type nested => ToLua(new ScriptClass(nested)),
            _ => throw new ScriptException($"{type.Name} has no member '{name}'"),
        };
    }

    int Write(LuaFunctionExecutionContext call)
    {
        var (type, instance) = Split(Target(call));
        var name = call.GetArgument(1).ToString();
        var value = call.Arguments[2];
        switch (ScriptCatalog.Lookup(type, name, instance is null).FirstOrDefault())
        {
            // Readonly fields and constants fall through to the error. A struct was boxed when it
            // was wrapped, so setting its field does not change the place it was read from.
            case FieldInfo { IsInitOnly: false, IsLiteral: false } field:
                field.SetValue(instance, FromLua(value, field.FieldType));
                break;
            case PropertyInfo { SetMethod: { IsPublic: true } setter } property:
                Invoke(setter, instance, [FromLua(value, property.PropertyType)]);
                break;
            default:
                throw new ScriptException($"{type.Name} has no member '{name}' that can be set");
        }

        return call.Return();
    }

    int Construct(LuaFunctionExecutionContext call)
    {
        // Classes derived from Component get no constructors here, so calling one ends in the
        // error below, as does calling an object that is no class.
        var constructors = Target(call) is ScriptClass { Type: var type } && !type.IsSubclassOf(typeof(Component))
            ? ScriptCatalog.Lookup(type, ConstructorInfo.ConstructorName, true)
            : [];
        return constructors.Length > 0
            ? CallBest(call, constructors, call.Arguments[1..])
            : throw new ScriptException($"{Target(call)} cannot be called");
    }

    int Operate(LuaFunctionExecutionContext call, string name, ReadOnlySpan<LuaValue> operands)
    {
        // The first operand may be a plain number: in 2 * vector it unwraps to null, and the type
        // of the last operand supplies the operators.
        var type = (ScriptObject.Unwrap(operands[0]) ?? ScriptObject.Unwrap(operands[^1])!).GetType();
        var operators = ScriptCatalog.Lookup(type, name, true);
        return operators.Length > 0
            ? CallBest(call, operators, operands)
            : throw new ScriptException($"{type.Name} has no such arithmetic");
    }

    /// <summary>
    /// Without DoNotWrapExceptions, reflection would hide each failure in a
    /// TargetInvocationException. Function would then report the wrong message and miss the Lua
    /// errors and cancellations that it lets through.
    /// </summary>
    static object? Invoke(MethodBase method, object? instance, object?[] arguments) =>
        method is ConstructorInfo constructor
            ? constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, arguments, null)
            : method.Invoke(instance, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
