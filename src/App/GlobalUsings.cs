global using System.Numerics;
global using Vesk.App.Account;
global using Vesk.App.Api;
global using Vesk.App.Device;
global using Vesk.App.Framework;
global using Vesk.Scene;
global using Field = System.Collections.Generic.KeyValuePair<string, string>;
