/*
 * Picks one row of a fixed table of translations by the device's language and copies its three
 * texts into static strings, from which a consent prompt can be filled. Control enters through
 * getInstance(), whose first call creates the object and runs init(), and init() searches the
 * table. The strings are shared by the whole program and can be read without an instance, so a
 * caller that wants the translated texts must have called getInstance() first.
 */
#include "torvex_sdk/TorvexClass/config/TorvexLanguage.h"

#include <cstdlib>

#include "engine/app/Application.h"
#include "engine/schedule/Clock.h"

namespace {

using engine::LanguageType;
using enum engine::LanguageType;

// One translation. The members only point to string literals, which live as long as the program,
// so nobody owns or frees them and the whole table can be a compile-time constant.
struct ConsentTexts {
    LanguageType language;
    const char* button;
    const char* link;
    const char* explanation;
};

/// The first row also serves every language that has none of its own.
constexpr ConsentTexts consentTexts[] = {
    {English, "Accept", "Privacy Policy",
     "To continue, you need to confirm that you have read and agree to our Privacy Policy"},
    {Chinese, "接受", "隐私政策", "要继续游戏，您需要确认您已经阅读并且同意我们的《隐私政策》"},
    {French, "Acceptez", "Politique de confidentialité",
     "Pour continuer, vous devez confirmer que vous avez lu et accepté notre Politique de confidentialité"},
    {Italian, "accettare", "Informativa sulla privacy",
     "Per continuare, è necessario confermare di aver letto e accettato la nostra Informativa sulla privacy"},
    {German, "Akzeptieren", "Datenschutz-Bestimmungen",
     "Um fortzufahren, müssen Sie bestätigen, dass Sie unsere Datenschutzrichtlinie gelesen haben und ihr "
     "zustimmen"},
    {Spanish, "Aceptar", "Política de privacidad",
     "Para continuar, debe confirmar que ha leído y acepta nuestra Política de privacidad"},
    {Russian, "принимать", "политика конфиденциальности",
     "Чтобы продолжить, вам необходимо подтвердить, что вы прочитали и согласны с нашей Политикой "
     "конфиденциальности"},
    {Korean, "동의", "개인 정보 보호 정책",
     "계속하려면 개인 정보 보호 정책을 읽고 동의했는지 확인해야합니다."},
    {Japanese, "同意する", "プライバシーポリシー",
     "続行するには、あなたが私たちのプライバシーポリシーを読み、同意したことを確認する必要があります"},
    {Hungarian, "elfogad", "Adatvédelmi irányelvek",
     "A folytatáshoz meg kell erősítenie, hogy elolvastad és elfogadtad az adatvédelmi irányelveinket"},
    {Portuguese, "Aceitar", "Política de Privacidade",
     "Para continuar, você precisa confirmar que leu e concorda com nossa Política de Privacidade"},
    {Arabic, "قبول", "سياسة الخصوصية",
     "للمتابعة ، تحتاج إلى تأكيد أنك قد قرأت سياسة الخصوصية الخاصة بنا وتوافق عليها"},
    {Polish, "Akceptuj", "Polityka prywatności",
     "Aby kontynuować, musisz potwierdzić, że przeczytałeś i akceptujesz naszą Politykę prywatności"},
    {Turkish, "Kabul etmek", "Gizlilik Politikası",
     "Devam etmek için Gizlilik Politikamızı okuduğunuzu ve kabul ettiğinizi onaylamanız gerekir"},
    {Ukrainian, "Прийміть", "Політика конфіденційності",
     "Щоб продовжити, потрібно підтвердити, що прочитали та погоджуєтеся з нашою Політикою конфіденційності"},
    {Romanian, "Accept", "Politica de confidentialitate",
     "Pentru a continua, trebuie să confirmați că ați citit și sunteți de acord cu Politica de "
     "confidențialitate"},
    {Bulgarian, "приемам", "Правила за поверителност",
     "За да продължите, трябва да потвърдите, че сте прочели и приемете нашата Декларация за поверителност"},
    {Thai, "ยอมรับ", "นโยบายส่วนบุคคล", "หากต้องการดำเนินการต่อคุณต้องยืนยันว่าคุณได้อ่านและยอมรับนโยบายส่วนบุคคลของเราแล้ว"},
    {Hindi, "स्वीकार करना", "गोपनीयता नीति",
     "जारी रखने के लिए, आपको यह पुष्टि करने की आवश्यकता है कि आपने हमारी गोपनीयता नीति को पढ़ लिया है और उससे सहमत हूं"},
    {Malay, "Terima", "Dasar Privasi",
     "Untuk meneruskan, anda perlu mengesahkan bahawa anda telah membaca dan bersetuju dengan Dasar Privasi "
     "kami"},
    {Indonesian, "Terima", "Kebijakan Privasi",
     "Untuk melanjutkan, Anda perlu mengonfirmasi bahwa Anda telah membaca dan menyetujui Kebijakan Privasi "
     "kami"},
    {Vietnamese, "Chấp nhận", "Chính sách bảo mật",
     "Để tiếp tục, bạn cần xác nhận rằng bạn đã đọc và đồng ý với Chính sách bảo mật của chúng tôi"},
    {Tagalog, "Tanggapin", "Patakaran sa Pagkapribado",
     "Upang magpatuloy, kailangan mong kumpirmahin na iyong nabasa at sumang-ayon sa aming Patakaran sa "
     "Pagkapribado"},
};

}  // namespace

// The table needs no construction at run time, so its first row is ready when these three strings
// are initialized, whatever the order of the initializers.
std::string TorvexLanguage::_privacyDes = consentTexts[0].explanation;
std::string TorvexLanguage::_privacyLink = consentTexts[0].link;
std::string TorvexLanguage::_privacyButton = consentTexts[0].button;

TorvexLanguage* TorvexLanguage::getInstance() {
    // The initializer of a local static runs once, even if several threads arrive together. The
    // object is never deleted.
    static TorvexLanguage* const instance = [] {
        // This restarts the sequence of std::rand for the whole process, including the draws of
        // TorvexTool::randomInt() and randomFloat().
        std::srand(static_cast<unsigned>(engine::wallTime()));
        auto* const created = new TorvexLanguage();
        // The texts are set before the pointer is handed out, so whoever holds the instance finds
        // them translated.
        created->init();
        return created;
    }();
    return instance;
}

// Another call reads the language again and overwrites the strings, so pointers that were taken
// from them with c_str() must not be kept across it.
void TorvexLanguage::init() {
    const LanguageType language = engine::Application::getCurrentLanguage();
    // Starting at the first row means that the pointer is never null, even if the loop finds no
    // match. On a Korean device the loop moves it to the Korean row, and the button's text becomes
    // "동의".
    const ConsentTexts* texts = &consentTexts[0];
    // The loop does not stop at a match, so a later row would win over an earlier one for the same
    // language. Each language has one row at present.
    for (const ConsentTexts& row : consentTexts)
        if (row.language == language)
            texts = &row;
    // All three texts come from the same row, so the prompt never mixes languages.
    _privacyDes = texts->explanation;
    _privacyLink = texts->link;
    _privacyButton = texts->button;
}
