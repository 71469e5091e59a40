using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Hands built-in resources to a callback in a later frame; null when they are missing or of another type.</summary>
[Scriptable]
public sealed class ResourcesLoaderAsync : Component
{
    public void LoadMp3Async(string path, Action<AudioSource?> callback) => StartRoutine(ResLoadAsync(path, callback));

    public void LoadXmlAsync(string path, Action<TextAsset?> callback) => StartRoutine(ResLoadAsync(path, callback));

    IEnumerator ResLoadAsync<T>(string path, Action<T?> callback) where T : class
    {
        yield return null;
        var asset = Resources.Load<object>(path);
        callback(asset is Template template ? template.Instantiate(Stage.Root).Get<T>() : asset as T);
    }
}
