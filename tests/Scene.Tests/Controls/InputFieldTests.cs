/*
 * Checks text fields by playing short scripts of typing, keys and input method steps through
 * Input. Play splits a script into steps and runs a frame after each, so the fields react as they
 * would to a person. The first field lies in the middle, where Tap without a place hits it, and
 * tests that need another put it 200 units lower. Play presses keys without releasing them, so
 * tests about a held Enter call ReleaseKey themselves.
 */
namespace Vesk.Scene.Tests.Controls;

public class InputFieldTests : Bench
{
    readonly InputField field;

    public InputFieldTests() => field = Field("first", 0);

    // A word in angle brackets is a key, with ^ for Control and + for Shift; ~ marks what an input method has gathered.
    [Theory]
    [InlineData("abc|<Left>|x", "abxc")]
    [InlineData("a👨‍👩‍👧|<Backspace>", "a")]
    [InlineData("one two|<^Backspace>", "one ")]
    [InlineData("don’t say “one—two”|<^Backspace>", "don’t say ")]
    [InlineData("昨天练琴，听不到我。今天又好了。|<^Backspace>", "昨天练琴，听不到我。")]
    [InlineData("她说“好”……走|<^Left>|<^Left>|<+^Right>|x", "她说“x”……走")]
    [InlineData("abc|<Home>|<+Right>|<^X>|<End>|<^V>|<^V>", "bcaa")]
    [InlineData("old|<^A>|new", "new")]
    [InlineData("a long report|<^A>|x|y|<^Z>", "a long report")]
    [InlineData("a long report|<^A>|<Backspace>|y|<Backspace>|z|<^Z>|<^Z>", "z")]
    [InlineData("a|~ni|<Backspace>|<Enter>|~nihao|你好", "a你好")]
    [InlineData("a|~ni|~", "a")]
    [InlineData("two\nlines", "twolines")]
    [InlineData("+86 138-00", "86138", InputContent.Digits, 5)]
    [InlineData("1.5.0", "1.50", InputContent.Decimal)]
    [InlineData("小满🎸🎸", "小满🎸", InputContent.Any, 3)]
    [InlineData("＋８６　１３８", "86138", InputContent.Digits)]
    [InlineData("Ｓｔｕｄｙ－30小满", "Study-30小满", InputContent.Code)]
    [InlineData("（Ａ）", "（Ａ）")]
    public void Typing_edits(string script, string expected, InputContent content = InputContent.Any, int limit = 0)
    {
        // Unwanted characters are dropped before the limit counts: "+86 138-00" becomes 8613800
        // and then 86138. The limit counts an emoji as one character, though it takes two chars in
        // the string. Full-width forms become plain ones for Digits and Code, while Any leaves
        // them alone.
        field.Content = content;
        field.CharacterLimit = limit;
        Tap();
        Play(script);
        Assert.Equal(expected, field.Text);
        // The label must show the same as the text, which also holds for syllables that were
        // gathered and then withdrawn.
        Assert.Equal(expected, field.Label!.Value);
    }

    [Theory]
    [InlineData("<Enter>", "selected changed:a submitted:a ended:a")]
    [InlineData("<Escape>", "selected changed:a ended:a")]
    [InlineData("<Tab>|b", "selected changed:a ended:a")]
    public void An_edit_is_reported_from_selection_to_end(string ending, string expected)
    {
        var second = Field("second", -200);
        field.OnSelected.Add(() => Heard.Add("selected"));
        field.OnValueChanged.Add(text => Heard.Add($"changed:{text}"));
        field.OnSubmit.Add(text => Heard.Add($"submitted:{text}"));
        field.OnEndEdit.Add(text => Heard.Add($"ended:{text}"));
        Tap();
        // Enter alone submits, and it does so before the edit ends. Escape and Tab end the edit
        // with the text kept.
        Play($"a|{ending}");

        Assert.Equal(expected, Story);
        Assert.False(Input.KeyWentDown(Key.Escape));
        // The b typed after Tab shows where the focus went: into the second field, without
        // reaching the first one's listeners.
        Assert.Equal(ending.Contains("Tab") ? "b" : "", second.Text);
        // Input has a text area just while a field is being edited; after Enter and Escape there
        // is none.
        Assert.Equal(second.IsFocused, Input.TextArea is not null);
    }

    [Theory]
    [InlineData("<Tab>|a", "a", "")]
    [InlineData("<Tab>|<Tab>|a", "", "a")]
    [InlineData("<+Tab>|a", "", "a")]
    public void Tab_leads_into_a_form_whose_fields_are_not_covered(string script, string first, string second)
    {
        var other = Field("second", -200);
        // Added last and larger than the screen, so it lies over both fields. The Tab and the x
        // typed now must reach neither of them.
        var cover = Box("cover", 2000, 2000);
        Play("<Tab>|x");
        cover.Destroy();
        // Nothing is focused yet, so Tab starts at the first field and Shift+Tab at the last.
        Play(script);
        Assert.Equal(first, field.Text);
        Assert.Equal(second, other.Text);
    }

    [Fact]
    public void What_was_refused_at_enter_can_be_typed_anew_at_once()
    {
        // FocusAll selects the refused text, and so the next typing replaces it instead of being
        // added to it.
        field.OnSubmit.Add(_ => field.FocusAll());
        Tap();
        Play("wrong|<Enter>|right");
        Assert.Equal("right", field.Text);
    }

    [Fact]
    public void Enter_that_is_held_leads_only_one_field_on()
    {
        var last = Field("last", -200);
        var send = Box("send").Add<Deliberate>().Node.Add<Button>();
        send.OnClick.Add(() => Heard.Add("sent"));
        field.OnSubmit.Add(_ => last.Focus());
        last.OnSubmit.Add(_ => send.Press());
        field.Focus();
        Stage.Run(1);
        // This submits the first field, whose listener moves the focus to the last one while Enter
        // is still down.
        Play("<Enter>");

        // Desktops wait so long before a held key repeats.
        Stage.Run(0.66);
        // Without a release in between, this press is the repeat of a held key. It must not submit
        // the last field, or one long press would run through the whole form.
        Play("<Enter>");
        Assert.Equal("", Story);

        // After the release, Enter is a new press and may send.
        Input.ReleaseKey(Key.Enter);
        Stage.Run(0.5);
        Play("text|<Enter>");
        Assert.Equal("sent", Story);
    }

    [Fact]
    public void Enter_answers_a_box_over_the_field_but_does_nothing_more_while_it_is_held()
    {
        field.OnSubmit.Add(_ =>
        {
            Heard.Add("submitted");
            // The field takes the focus back before the box opens over it, so Enter has two
            // possible receivers and the box must come first.
            field.Focus();
            var box = Box("box", 2000, 2000);
            box.Add<Shortcut>().Keys = [Key.Enter];
            box.Add<Button>().OnClick.Add(() =>
            {
                Heard.Add("box");
                box.Destroy();
            });
        });

        field.Focus();
        for (var i = 0; i < 3; i++)
        {
            // The second Enter of each round is a repeat and does nothing. So the rounds give one
            // answer each: the field submits, the box closes, the field submits again.
            Play("<Enter>|<Enter>");
            Input.ReleaseKey(Key.Enter);
        }
        Assert.Equal("submitted box submitted", Story);

        // The window takes the next press itself, and its release gets lost.
        Input.HoldKey(Key.Enter);
        Play("<Enter>");
        Assert.Equal("submitted box submitted", Story);
        // Typing in between shows that Enter can't still be held, and the next press counts again
        // although no release came.
        Play("text|<Enter>");
        Assert.Equal("submitted box submitted box", Story);
    }

    // Some input methods take syllables from sight and keep them all the same.
    [Theory]
    [InlineData("a|~ni", "ani")]
    [InlineData("a|~ni|~", "a")]
    public void Syllables_stay_in_the_field_that_is_left_and_the_input_method_begins_anew(string script, string kept)
    {
        var second = Field("second", -200);
        Tap();
        Play(script);
        // The focus moves while the input method may still be gathering. Syllables in sight stay
        // behind in the first field; those already withdrawn don't come back.
        second.Focus();
        Play("~hao");
        Assert.Equal(kept, field.Text);
        Assert.Equal(kept, field.Label!.Value);
        // What is gathered now still belongs to the composition begun in the first field, so the
        // second stays empty until that one is given up.
        Assert.Equal("", second.Text);
        Assert.True(Input.HasLeftComposition);

        // ReleaseAll ends the old state, and a frame later the gathered text appears in the second
        // field.
        Input.ReleaseAll();
        Frame();
        Assert.Equal("hao", second.Text);
    }

    [Fact]
    public void A_read_only_field_is_selected_but_keeps_its_text()
    {
        field.Text = "kept";
        field.ReadOnly = true;
        Tap();
        Play("x|<Backspace>|<^A>|<^X>");
        Assert.Equal("kept", field.Text);
        // Cutting from a read-only field still copies the selection; just the removal is left out.
        Assert.Equal("kept", IClipboard.Current.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_caret_stays_in_view_of_a_long_text(bool multiLine)
    {
        field.MultiLine = multiLine;
        Tap();
        // The text begins with a word because Play takes a step that starts with < and ends with >
        // for a key. The <b> inside must arrive as ordinary characters.
        Play("start " + string.Concat(Enumerable.Repeat("弹吉他 <b> ", 30)) + "end");
        // The label may hold just a part of the text, so the test looks at the end of what is
        // visible instead of at the whole value.
        Assert.EndsWith("end", field.Label!.Value[..field.Label.VisibleCharacters]);
        Assert.True(Stage.Screen.ToPixels(field.Node.WorldRect).Contains(Input.TextArea!.Value.Center));

        // A tap outside the field ends the edit, and the view returns to the beginning.
        Tap(900, 400);
        Assert.StartsWith("start", field.Label.Value);
    }

    [Theory]
    [InlineData("", 11)]
    [InlineData("<Up>|<Up>|<Up>|<Up>|x", 11)]
    [InlineData("<Up>|<Up>|<Up>|<Up>|<Up>|<Up>|x", 9)]
    [InlineData("<Home>|x", 1)]
    [InlineData("<Home>|<Down>|<Down>|<Down>|<Down>|<Down>|x", 2)]
    [InlineData("<Up>|<Up>|<+Up>|<+Up>|<Delete>", 9)]
    [InlineData("<^A>|<Delete>|1", 1)]
    public void The_lines_in_view_stay_until_the_caret_leaves_them(string script, int expected)
    {
        field.MultiLine = true;
        field.Node.Height = 220;
        Tap();
        Play(string.Join('\n', Enumerable.Range(1, 15)));
        Play(script);
        // An x typed to show the caret may stand in the first visible line and is cut off before
        // comparing.
        Assert.Equal($"{expected}", field.Label!.Value.Split('\n')[0].Trim('x'));
    }

    [Fact]
    public void A_press_meets_the_text_where_it_is()
    {
        field.MultiLine = true;
        field.Node.Height = 220;
        field.Text = string.Join('\n', Enumerable.Range(1, 15));
        Tap(190, 0);
        Play("x|<End>");
        Stage.Run(0.5);
        Tap(190, 0);
        Play("y");
        Assert.Contains("\n3x\n", field.Text);
        Assert.Contains("\n13y\n", field.Text);
    }

    [Fact]
    public void A_press_leaves_a_long_line_where_it_is()
    {
        Tap();
        Play("妈妈的微信是小满的妈妈，手机 mama.xiaoman@example.com");
        var shown = field.Label!.Value;
        Stage.Run(0.5);
        Tap();
        // The tap lands in text that has been scrolled to its end. Placing the caret there must
        // not shift the view.
        Assert.Equal(shown, field.Label.Value);
    }

    [Fact]
    public void A_line_is_full_before_the_next_one_begins()
    {
        field.MultiLine = true;
        Tap();
        Play("这样我就能跟上");
        // Five units too narrow for the seven characters, so just the last one has to move to the
        // next line.
        field.Node.Width = field.Label!.PreferredWidth - 5;
        // World y points upward, so a smaller Top means a lower line. The caret before the last
        // character is on the second line, the one before it still on the first.
        Assert.True(field.Label.CaretAt(6).Top < field.Label.CaretAt(5).Top);
    }

    /// <summary>
    /// The box catches the pointer, and its text child is stretched over it, so a test can change
    /// the room for the text by resizing the node.
    /// </summary>
    InputField Field(string name, float y)
    {
        var node = Box(name, 400, 100);
        node.Y = y;
        node.AddChild("Text").Add<Text>().Node.Stretch();
        return node.Add<InputField>();
    }

    void Play(string script)
    {
        foreach (var step in script.Split('|'))
        {
            if (step is ['<', .. var key, '>'])
            {
                // The first character after < decides the modifier. The rest must be the name of a
                // Key, or Enum.Parse throws and the test fails.
                var modifiers = key[0] switch { '^' => KeyModifiers.Control, '+' => KeyModifiers.Shift, _ => KeyModifiers.None };
                Input.PressKey(Enum.Parse<Key>(key.TrimStart('^', '+')), modifiers);
            }
            else if (step is ['~', .. var gathered])
            {
                // A lone ~ passes an empty text, which withdraws what had been gathered.
                Input.Compose(gathered);
            }
            else
            {
                Input.Type(step);
            }
            Frame();
        }
    }
}
