using System.Collections;

namespace Vesk.App.Account;

// The phone form: one pair of fields for the mainland, another with an area code for all other regions.
public sealed partial class BindBoard
{
    const string WrongCode = "026005";
    const string ExpiredCode = "026006";

    public InputField input_phoneNum = null!;
    public InputField input_smsCode = null!;
    public InputField input_TWphoneNum = null!;
    public InputField input_TWsmsCode = null!;
    public Shake errorShake_phoneNum = null!;
    public Shake errorShake_smsCode = null!;
    public Shake errorShake_TWphoneNum = null!;
    public Shake errorShake_TWsmsCode = null!;
    public TWDropNum tWDropNum = null!;
    public Button button_getSMSCode = null!;
    public Text Text_smsCodeMask = null!;
    public Button button_phoneLogin = null!;

    bool isMainland;

    string AreaCode => isMainland ? TWDropNum.Mainland : tWDropNum.GetCodeValue();
    string Number => (isMainland ? input_phoneNum : input_TWphoneNum).Text;
    InputField SmsCodeField => isMainland ? input_smsCode : input_TWsmsCode;

    public void RequestSms()
    {
        var phone = Number;
        if (phone.Length == 0)
        {
            ShakeNumber();
            return;
        }

        Post("user/bind/smsCode").set("userId", Me.id).set("areaCode", AreaCode).set("phone", phone)
            .setOnResponse(reply => OnCodeRequested(phone, reply["payload"]["incorrectPhoneNumber"].AsBool))
            .send();
    }

    /// <summary>Enter goes on to the code, and asks for one unless that has just been done.</summary>
    public void OnNumberSubmitted()
    {
        if (button_getSMSCode.Node.Active)
            RequestSms();
        else
            SmsCodeField.Focus();
    }

    public void PhoneBtn_Click()
    {
        _bindPlatform = VeskPlatform.phone;
        if (Me.hasPhone)
            ShowSelfRebindDialog();
        else if (Number.Length == 0)
            ShakeNumber();
        else if (SmsCodeField.Text.Length == 0)
            ShakeCode();
        else
            BindPhone();
    }

    /// <summary>Counts down for the number in the field, if it has to wait for another code.</summary>
    public void ShowTick() => RestartRoutine(StartTick());

    public void HideTick()
    {
        StopRoutine(nameof(StartTick));
        ShowCountdown(false);
    }

    public IEnumerator StartTick()
    {
        var seconds = SmsPauses.Current.SecondsLeft(AreaCode, Number);
        var end = Clock.Time + seconds;
        ShowCountdown(seconds > 0);
        for (var left = (int)MathF.Ceiling(seconds); left > 0; left--)
        {
            Text_smsCodeMask.Value = StrRes.Format("000251", left);
            yield return Wait.Seconds(end - (left - 1) - Clock.Time);
        }

        ShowCountdown(false);
    }

    void InitPhoneForm()
    {
        isMainland = !TWDropNum.IsOffered;
        input_phoneNum.Node.Active = input_smsCode.Node.Active = isMainland;
        tWDropNum.Node.Active = input_TWphoneNum.Node.Active = input_TWsmsCode.Node.Active = !isMainland;
        input_phoneNum.Prefix = () => TWDropNum.Mainland;
        input_TWphoneNum.Prefix = tWDropNum.GetCodeValue;
        button_phoneLogin.OnClick.Add(PhoneBtn_Click);
        button_getSMSCode.OnClick.Add(RequestSms);
    }

    void OnCodeRequested(string phone, bool isNumberRefused)
    {
        if (IsDestroyed)
            return;
        if (isNumberRefused)
        {
            ShakeNumber();
            if (!isMainland)
                tWDropNum.Doubt();
            return;
        }

        SmsPauses.Current.Begin(AreaCode, phone);
        ShowTick();
        SmsCodeField.Focus();
        SmsNotice.ShowLatest(phone);
    }

    void BindPhone()
    {
        var request = Post("user/bind").set("areaCode", AreaCode).set("phone", Number).set("smsCode", SmsCodeField.Text)
            .set("platform", VeskPlatform.phone).set("userId", Me.id);
        SendBind(request, VeskPlatform.phone, OnPhoneRefused, _ => OnPhoneBound());
    }

    void OnPhoneRefused(string code)
    {
        if (code is WrongCode or ExpiredCode)
            ShakeCode();
        else
            ServerInterface.notyfyHttpError(code);
    }

    /// <summary>The sign-in has to offer the number's area code, also after a change to the mainland.</summary>
    void OnPhoneBound()
    {
        if (!isMainland)
            tWDropNum.RememberCode();
    }

    void ShowCountdown(bool isShown)
    {
        Text_smsCodeMask.Node.Active = isShown;
        button_getSMSCode.Node.Active = !isShown;
    }

    void ShakeNumber() => (isMainland ? errorShake_phoneNum : errorShake_TWphoneNum).BeginShake();

    void ShakeCode()
    {
        (isMainland ? errorShake_smsCode : errorShake_TWsmsCode).BeginShake();
        SmsCodeField.FocusAll();
    }
}
