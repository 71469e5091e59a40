namespace Vesk.App.Account;

public sealed partial class LoginBoard
{
    const int MainlandNumberLength = 11;

    public InputField input_phoneNum = null!;
    public InputField input_smsCode = null!;
    public Shake errorShake_phoneNum = null!;
    public Shake errorShake_smsCode = null!;
    public InputField twInput_phoneNum = null!;
    public InputField twInput_smsCode = null!;
    public Shake errorShake_twPhoneNum = null!;
    public Shake errorShake_twSmsCode = null!;
    public TWDropNum tWDropNum = null!;
    public Button button_getSMSCode = null!;
    public Text Text_smsCodeMask = null!;
    public Button button_phoneLogin = null!;

    bool isNotCN;

    string AreaCode => isNotCN ? tWDropNum.GetCodeValue() : TWDropNum.Mainland;
    string Number => (isNotCN ? twInput_phoneNum : input_phoneNum).Text;
    InputField SmsCodeField => isNotCN ? twInput_smsCode : input_smsCode;

    /// <summary>The server has refused the number in the field, which is one from outside the mainland.</summary>
    bool phoneIllegal;

    /// <summary>Entries of "phone" and "token" that a developer's configuration may list; none is built in.</summary>
    static JsonTree TestAccounts => UConfig.Config["TestAccounts"];

    public void GetSMSCode()
    {
        if (isNotCN && twInput_phoneNum.Text.Length > 0)
        {
            CreateNotCNPhoneUser(twInput_phoneNum.Text, tWDropNum.GetCodeValue());
        }
        else if (!isNotCN && input_phoneNum.Text.Length == MainlandNumberLength)
        {
            SmsPauses.Current.Begin(AreaCode, Number);
            StartCountdown();
            CreatePhoneUser(Number);
        }
        else
        {
            ShakeNumber();
        }
    }

    /// <summary>Enter goes on to the code, and asks for one unless that has just been done.</summary>
    public void OnNumberSubmitted()
    {
        if (button_getSMSCode.Node.Active)
            GetSMSCode();
        else
            SmsCodeField.Focus();
    }

    public void LoginUserByPhone() => DoLogin(() =>
    {
        VeskPlatform.writeLoginType(VeskPlatform.phone);
        var phone = Number;
        if (!isNotCN && phone.Length == MainlandNumberLength)
            CheckSMSCode(phone, input_smsCode.Text);
        else if (phone.Length > 0 && TestAccounts.FirstOrDefault(account => account["phone"].Text == phone) is { } tester)
            OnToken(tester["token"].Text);
        else if (isNotCN && !phoneIllegal)
            CheckNotCNSMSCode(phone, tWDropNum.GetCodeValue(), twInput_smsCode.Text);
        else
            ShakeNumber();
    });

    public void CreatePhoneUser(string phone)
    {
        RequestCode(phone, TWDropNum.Mainland).Send(reply =>
        {
            if (!reply.incorrectPhoneNumber)
                return;
            EndPause();
            ShakeNumber();
        }, EndPause);

        void EndPause()
        {
            SmsPauses.Current.End(TWDropNum.Mainland, phone);
            ShowCountdown();
        }
    }

    public void CreateNotCNPhoneUser(string phone, string code) => RequestCode(phone, code).Send(PhoneUserCallBack);

    public void PhoneUserCallBack(Json_CreatePhoneUser data)
    {
        phoneIllegal = data.incorrectPhoneNumber;
        if (!phoneIllegal)
        {
            StartCountdown();
            return;
        }

        ShakeNumber();
        tWDropNum.Doubt();
    }

    public void CheckSMSCode(string phone, string code) => CheckNotCNSMSCode(phone, TWDropNum.Mainland, code);

    public void CheckNotCNSMSCode(string phone, string code, string smsCode)
    {
        if (smsCode.Length == 0)
        {
            ShakeCode();
            return;
        }

        var request = new Http_checkSMSCode { areaCode = code, phone = phone, smsCode = smsCode };
        request.SetHttpErrorHandle(OnCheckSMSCodeHttpError);
        request.Send(OnCheckSMSCode);
    }

    public void OnCheckSMSCode(Json_checkSMSCode data)
    {
        if (data.token.Length == 0)
        {
            ShakeCode();
            return;
        }

        if (isNotCN)
            tWDropNum.RememberCode();
        Login(data.token);
    }

    public void OnCheckSMSCodeHttpError(string eMsg) => ShakeCode();

    /// <summary>Counts down for the number in the field, if it has to wait for another code.</summary>
    public void ShowCountdown()
    {
        phoneIllegal = false;
        var seconds = SmsPauses.Current.SecondsLeft(AreaCode, Number);
        button_getSMSCode.Node.Active = seconds <= 0;

        // Hidden first, since it begins anew once it is shown.
        Text_smsCodeMask.Node.Active = false;
        Text_smsCodeMask.Node.Require<SMSCodeItem>().Seconds = seconds;
        Text_smsCodeMask.Node.Active = seconds > 0;
    }

    public void OnAndriodTest() => OnToken(TestAccounts[0]["token"].Text);
    public void OnAndriodTest2() => OnToken(TestAccounts[1]["token"].Text);
    public void OnWinTest() => OnAndriodTest();

    protected override void Update()
    {
        if (Input.Current.KeyWentDown(Key.Space))
            OnToken(UConfig.Config["DeveloperToken"].Text);
    }

    static Http_CreatePhoneUser RequestCode(string phone, string areaCode)
    {
        var request = new Http_CreatePhoneUser { areaCode = areaCode, phone = phone };
        request.SetRecieveHandle(reply =>
        {
            if (reply.incorrectPhoneNumber)
                return;
            SmsPauses.Current.Begin(areaCode, phone);
            SmsNotice.ShowLatest(phone);
        });
        return request;
    }

    void ShowPhoneForm()
    {
        isNotCN = TWDropNum.IsOffered;
        tWDropNum.Node.Active = twInput_phoneNum.Node.Active = twInput_smsCode.Node.Active = isNotCN;
        input_phoneNum.Node.Active = input_smsCode.Node.Active = !isNotCN;
        input_phoneNum.Prefix = () => TWDropNum.Mainland;
        twInput_phoneNum.Prefix = tWDropNum.GetCodeValue;
        ShowCountdown();
    }

    void StartCountdown()
    {
        ShowCountdown();
        SmsCodeField.Focus();
    }

    void ShakeNumber() => (isNotCN ? errorShake_twPhoneNum : errorShake_phoneNum).BeginShake();

    void ShakeCode()
    {
        (isNotCN ? errorShake_twSmsCode : errorShake_smsCode).BeginShake();
        SmsCodeField.FocusAll();
    }
}
