global using System.Numerics;
global using Vesk.App.Framework;
global using Vesk.App.Learning;
global using Vesk.App.Native;
global using Vesk.App.Net;
global using Vesk.App.Score;
global using Vesk.App.Social;
global using Vesk.Scene;
global using Field = System.Collections.Generic.KeyValuePair<string, string>;
