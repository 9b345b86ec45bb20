import type { TextKey } from '../shell/strings';
import { OLDEST_WEB_VIEW, SHIPPED } from './shipped';

/** The pages about the app. Every sentence has to hold in it: who changes what is sent or stored changes them too. */

interface SupportPage {
  titleKey: TextKey;
  ar: string;
  en: string;
}

export const PAGE_ORDER = ['about', 'copyright', 'licenses', 'privacy', 'terms', 'contact', 'support'] as const;
export type PageId = (typeof PAGE_ORDER)[number];

const packages = (under: string) => SHIPPED.map(({ name, licence }) => `• ${name} ${under} ${licence}`).join('\n');

export const PAGES: Record<PageId, SupportPage> = {
  about: {
    titleKey: 'supAbout',
    ar: `بكسارو فورلا — مساعدك الشخصي
بكسارو مساعد تكلّمه أو تكتب له بالعربية أو الإنجليزية، فيجيبك ويرتّب معك مهامك ومواعيدك وشؤون بيتك.
الإصدار {VERSION}

• التطبيق مجاني.
• ما تكتبه يُحفظ على جهازك أولاً، ويبقى متاحاً لك بلا اتصال. أما ردود المساعد فتحتاج إلى الإنترنت.
• يعمل التطبيق داخل متصفح النظام (WebView) بإصدار ${OLDEST_WEB_VIEW} أو أحدث، وتحديثه من متجر التطبيقات.
• إصدار أندرويد وحجم التطبيق على هاتفك تجدهما في إعدادات الهاتف، في صفحة معلومات التطبيق.`,
    en: `Bexaro Vorla — your personal assistant
Bexaro is an assistant that you talk or write to, in Arabic or English. It answers, and helps you keep your tasks, appointments and household in order.
Version {VERSION}

• The app is free.
• What you write is kept on your device first, and stays there for you without a connection. The assistant’s answers need the internet.
• The app runs in the system web view, version ${OLDEST_WEB_VIEW} or newer, which your app store updates.
• Your phone’s settings show its Android version, and on their page about this app how much room it takes.`,
  },
  copyright: {
    titleKey: 'supCopyright',
    ar: `حقوق التطبيق
اسم بكسارو فورلا وشخصيته وتصميمه ونصوصه وبرمجته لأصحابها، وجميع حقوقهم محفوظة.

• ما تكتبه أو تضيفه من نصوص وصور وملفات يبقى ملكك أنت.
• ما كتبه آخرون ويحتويه التطبيق يبقى لأصحابه بتراخيصهم، وتجدها في صفحة «التراخيص».`,
    en: `Rights in the app
The name Bexaro Vorla, its character, design, texts and code belong to their makers. All rights reserved.

• The texts, pictures and files that you write or add remain yours.
• What others wrote and the app contains remains theirs, under the licences on the page “Licences”.`,
  },
  licenses: {
    titleKey: 'supLicenses',
    ar: `ما يحتويه التطبيق
برمجة التطبيق من عمل أصحابه، ومعها هذه الحزم المفتوحة المصدر:
${packages('بترخيص')}
نصوص تراخيصها كاملة في الملف LICENSES.txt داخل التطبيق.

• صفحة التطبيق لا تحمّل برمجة من الشبكة أثناء عملها. أما تحديث التطبيق فهو برمجة جديدة تُنزَّل من المنصة، ولا يُثبَّت إلا بموافقتك.
• متصفح النظام (WebView) جزء من هاتفك وله ترخيصه.
• خدمات المنصة تخضع لشروط المنصة نفسها.`,
    en: `What the app contains
The app’s code is its makers’ own, together with these open-source packages:
${packages('under')}
Their full licences are in the file LICENSES.txt inside the app.

• The app’s page loads no code from a network while it runs. An app update is new code that is downloaded from the platform, and is installed only if you agree.
• The system web view is part of your phone and has a licence of its own.
• The platform’s services run under the platform’s own terms.`,
  },
  privacy: {
    titleKey: 'supPrivacy',
    ar: `ماذا يحدث لبياناتك

ما يُحفظ على جهازك أولاً
• بعد تسجيل دخولك تصير لدى المنصة نسخ من كثير منه، كما هو مبيّن أدناه.
• محادثاتك ودفاترك ومهامك ومواعيدك وأهدافك وأفكارك وذاكرتك وتعليماتك وقراراتك وأزرارك وملفك الشخصي وإعداداتك.
• سجلات التوفير والتسوق والبيت والسفر، وبطاقات الأخبار، وسجل ما جرى في التطبيق. ومن هذا كله نسخة احتياطية على الجهاز نفسه.
• ملفات مكتبتك، ونسخ مما عُرض هنا من صور حسابك، وما بدأت كتابته ولم ترسله أو تحفظه، وتذاكر الدعم، ونتائج الدروس، ومهام الخبراء وطلبات المهارات، وسجل أعطال الخدمات المربوطة، ونسخة من سجل نشاط حسابك.
• رقم عشوائي يميّز هذا الجهاز، وجلسة دخولك، ومفتاح المحادثة النصية إن أدخلته، وبصمة رقمية لرمز حماية المسح أو معرّف قفل الهاتف إن حميت المسح بأحدهما، وعلامات صغيرة مثل تأجيل سؤال.
• قائمة تطبيقات هاتفك وأحجامها: تُعرض لك ولا تُرسل.

ما يصل إلى المنصة بلا تسجيل دخول
• ما تكتبه للمساعد مع آخر رسائل المحادثة، حتى يفهم سؤالك. وكذلك نص تذاكر الدعم وأسماء ملفاتها وأحجامها، ومواضيع المدرس الذكي.
• صوتك عندما لا يستطيع جهازك التعرّف على كلامك، والنصوص التي تُقرأ لك بصوت عالٍ. أما خدمة الكلام في هاتفك فتعمل بشروط صانعها، وقد ترسل صوتك إليه.
• رقم إصدار التطبيق عند البحث عن تحديث، وأسئلة لا تحمل شيئاً عنك: هل المنصة متاحة، وماذا تقدّم، وكيف يُسجَّل الدخول.
• أما صورة بطاقة الأخبار فتُحمَّل من الموقع الذي وضعت رابطه، فيرى ذلك الموقع عنوان اتصالك بالإنترنت.

ما يصل إليها أيضاً بعد تسجيل الدخول
• بريدك وكلمة السر عند الدخول، واسم نشاطك عند إنشاء الحساب، وما تكتبه في ملفك: الاسم والمهن وتاريخ الميلاد والدراسة وساعات العمل واللهجة.
• إن دخلت عبر خدمة أخرى مثل Google، تعرف تلك الخدمة بدخولك وتخبر المنصة باسمك وبريدك.
• محادثاتك كاملة، وأسماء مساحات عملك، واللغة والمظهر، ورقم الجهاز العشوائي، حتى تجدها على أجهزتك الأخرى.
• تعليماتك الدائمة للمساعد، مع كل رسالة تكتبها له.
• الملفات التي ترفقها بالمحادثة أو ترفعها إلى حسابك.
• ما تسجّله في الغرف: المهام والأهداف والدفاتر والذاكرة والمشتريات والفواتير والسفر والصحة والوجبات ومواعيد الأولاد والموظفون والممتلكات والألعاب وغيرها.
• ما تطلب جلبه أو البحث عنه: روابط وأسعار ومهارات جديدة ورسائل في بريدك المربوط.
• موافقاتك وقراراتك وأزرارك وتفضيلاتك، والوضع الهادئ وما يؤجّله من إشعارات، والأتمتة ونتائجها.
• الخدمات التي تربطها وما يلزم لربطها، وما تسمح للمنصة بقراءته فيها، كبريدك وجهات الاتصال في حسابك.
• الأماكن التي تسمّيها، وأنك في أحدها حين تضغط «أنا هنا»، وما يعجبك من الأخبار وتعليقاتك عليها، والاقتراحات التي تستبعدها، وأنك شاهدت جولة البداية.
• حالة البطارية والذاكرة والاتصال عندما تفتح غرفة الجهاز، وفرق التوقيت في سجل النشاط، ومتى فتحت بطاقتي الذاكرة والتعليمات.
• ما تجعله «عاماً» من محادثات وملفات قد يراه غيرك، إلى أن تعيده خاصاً.

ما يبقى بعد الخروج أو المسح
• تسجيل الخروج يمسح من الجهاز المحادثات والسجلات والصور وملفات المكتبة، ولا يمسح حسابك على المنصة.
• المسح الشامل لا ينهي تسجيل دخولك: عند فتح التطبيق ثانية يعود من حسابك ما تحفظه المنصة. سجّل الخروج إن لم ترد ذلك.
• بعد الخروج، وبعد المسح الشامل أيضاً، تبقى على الجهاز تذاكر الدعم، ومهام الخبراء وطلبات المهارات، وسجل الأعطال، ونسخة سجل النشاط، وإعدادات الصوت والشخصية، وحماية المسح، ورقم الجهاز العشوائي، وعنوان البريد الذي دخل آخر مرة، والعلامات الصغيرة. أما مفتاح المحادثة النصية فيمسحه تسجيل الخروج وحده.
• تذاكرك تحذفها بنفسك من غرفة الدعم، وحذف التطبيق من الهاتف يزيل كل ما يحفظه فيه. أما النسخ التي حفظتها في التنزيلات فتبقى إلى أن تحذفها.

ما لا يفعله التطبيق
• لا إعلانات فيه، ولا أدوات تتبّع.
• لا يقرأ موقعك، ولا جهات الاتصال والرسائل المحفوظة في هاتفك.
• لا يفتح الميكروفون قبل أن توافق.`,
    en: `What happens to your data

What is kept on your device first
• Once you are signed in, the platform has copies of much of this, as described below.
• Your conversations, notebooks, tasks, appointments, goals, ideas, memory, instructions, decisions, buttons, profile and settings.
• Your records of savings, shopping, home and travel, news cards, and a log of what was done in the app. A backup copy of all this is on the same device.
• The files of your library, copies of your account’s pictures that were shown here, what you have begun to write and not sent or saved, support tickets, results of lessons, the experts’ tasks and your skill requests, a log of faults of connected services, and a copy of your account’s activity log.
• A random number that tells this device from others, your sign-in session, the key of the text-only chat if you entered one, a digital fingerprint of the wipe PIN or the identifier of your phone’s lock if one of them protects the wipe, and small marks such as a question put off.
• The list of your phone’s apps and their sizes: it is shown to you and sent nowhere.

What reaches the platform without signing in
• What you write to the assistant, with the latest messages of the conversation so that it understands you. The text of support tickets, with the names and sizes of their files, and the tutor’s topics go the same way.
• Your voice when your device cannot recognise your speech, and the texts that are read aloud to you. Your phone’s own speech service works under its maker’s terms, and may send your voice there.
• The app’s version when it looks for an update, and questions that carry nothing about you: whether the platform can be reached, what it offers, and how one signs in.
• The picture of a news card is loaded from the site whose link you gave, and that site sees your internet address.

What also reaches it once you are signed in
• Your email and password when you sign in, your business name when you open the account, and what you write in your profile: name, professions, birth date, studies, work hours and dialect.
• If you sign in through another service, such as Google, it learns of that and tells the platform your name and email.
• Your whole conversations, the names of your workspaces, language and theme, and the device’s random number, so that your other devices have them too.
• Your standing instructions to the assistant, with each message that you write to it.
• The files that you attach in the chat or upload to your account.
• What you record in the rooms: tasks, goals, notebooks, memory, purchases, bills, travel, health, meals, kids’ appointments, employees, belongings, games and the like.
• What you ask to have fetched or looked for: links, prices, new skills, and mails in your connected mailbox.
• Your approvals, decisions, buttons and preferences, quiet mode with the notices that it puts off, and automations with their results.
• The services that you connect with what that takes, and what you let the platform read there, such as your mail and your account’s contacts.
• The places that you name, that you are at one of them when you tap “I am here”, the news that you like or comment on, the suggestions that you dismiss, and that you have seen the first tour.
• The state of battery, memory and connection when you open the device room, your time zone for the activity log, and when you opened the cards of memory and instructions.
• Conversations and files that you make “public” may be seen by others until you make them private again.

What remains after a sign-out or a wipe
• Signing out removes conversations, records, pictures and library files from the device. It does not delete your account on the platform.
• A full wipe does not end your sign-in: when the app is opened again, what the platform keeps comes back from your account. Sign out if you do not want that.
• After a sign-out, and after a full wipe too, support tickets, the experts’ tasks, skill requests, the log of faults, the copy of the activity log, the settings of voice and character, the protection of the wipe, the device’s random number, the email address that was signed in last and the small marks stay on the device. Only signing out removes the key of the text-only chat.
• You delete tickets yourself in the support room. Removing the app from the phone removes all that it keeps there; copies that you saved among your downloads stay until you delete them.

What the app does not do
• It has no advertisements and no tracking tools.
• It does not read your location, or the contacts and messages on your phone.
• It does not open the microphone unless you agree.`,
  },
  terms: {
    titleKey: 'supTerms',
    ar: `باستخدامك التطبيق توافق على ما يلي:

• ردود المساعد آلية وقد تخطئ. راجعها قبل أن تعتمد عليها، وفي الصحة والقانون والمال اسأل مختصاً.
• لا تستخدم التطبيق لإيذاء أحد أو لمخالفة القانون.
• أنت مسؤول عمّا تكتبه وتضيفه، وعن حماية هاتفك وكلمة السر.
• ما يحتاج إلى المنصة قد يتوقف إذا تعذّر الوصول إليها.
• تذكرة الدعم لا تَعِد بردّ من شخص، ولا بوقت محدد للرد.`,
    en: `By using the app you agree to the following:

• The assistant’s answers are automatic and can be wrong. Check them before you rely on them, and ask a professional about health, law and money.
• Do not use the app to harm anybody or to break the law.
• You are responsible for what you write and add, and for keeping your phone and password safe.
• What needs the platform may stop working while it cannot be reached.
• A support ticket promises no answer by a person, and no reply time.`,
  },
  contact: {
    titleKey: 'supContact',
    ar: `كيف تصل إلينا
اكتب تذكرة من غرفة الدعم. هذا هو الطريق إلى أصحاب التطبيق.

• تذهب التذكرة عبر محادثة المنصة ويجيبك المساعد الآلي. لا يصل إشعار إلى أحد: إذا كنت مسجّل الدخول يستطيع الأدمن أن يجدها في سجل محادثات حسابك، أما تذكرة الضيف فلا تُحفظ في سجل.
• زر «أرسلها بالبريد» يفتح تطبيق البريد وفيه نص التذكرة ورقمها في العنوان. تختار أنت المرسَل إليه، فالتطبيق لا يحدّد أحداً.
• لا ينشر التطبيق عنوان بريد ولا رقم هاتف.`,
    en: `How to reach us
Write a ticket in the support room. That is the way to the app’s makers.

• The ticket goes through the platform’s chat, and the automated assistant answers. Nobody is notified: if you are signed in, the admin can find it in your account’s chat history; a guest’s ticket is kept in no history.
• “Send by mail” opens your mail app with the ticket’s text, and its reference in the subject. You choose the recipient; the app names none.
• The app publishes no mail address and no phone number.`,
  },
  support: {
    titleKey: 'supSupport',
    ar: `كيف تعمل التذاكر
1. افتح «تذكرة جديدة»، واختر الفئة، واكتب عنواناً ونصاً.
2. أرفق ملفات إن أردت. تُرسل أسماؤها وأحجامها وأنواعها فقط، والملفات تبقى على جهازك.
3. أرسلها. تحصل التذكرة على رقم يبدأ بـ KQ، ويظهر لك هل وصلت إلى المنصة.
4. اقرأ رد المساعد الآلي في التذكرة، واكتب رداً أو تحقق من ردود جديدة.
5. غيّر حالة التذكرة كما يناسبك. الحالات لمتابعتك أنت، وتبقى على هذا الجهاز.

إذا لم تصل التذكرة بقيت محفوظة على جهازك، وتُرسل مع أول رد تكتبه فيها، أو أرسلها بالبريد.`,
    en: `How tickets work
1. Open “New ticket”, choose the category, and write a title and a text.
2. Attach files if you like. Only their names, sizes and types are sent; the files stay on your device.
3. Send it. The ticket gets a reference that begins with KQ, and shows whether it reached the platform.
4. Read the automated assistant’s answer in the ticket, write a reply, or check for further answers.
5. Change the ticket’s status as you like. The statuses are for your own follow-up and stay on this device.

A ticket that did not arrive stays on your device. It is sent along with the first reply that you write in it, or you send it by mail.`,
  },
};
