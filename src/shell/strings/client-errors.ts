/**
 * The errors that the app words itself, in Arabic or as a code for whoever calls it, and what they say to a reader of
 * English. Those that the platform words stay as they come.
 */
export const clientErrors = new Map([
  ['المنصة في وضع السكون — أعد المحاولة بعد ~20 ثانية', 'The platform is asleep — try again in about 20 seconds'],
  ['انتهت الجلسة، سجّل الدخول من جديد', 'Your session has ended — sign in again'],
  ['أُنشئ الحساب لكن الجلسة لم تصل إلى التطبيق بعد — سجّل الدخول', 'The account is open, but its session has not reached the app yet — sign in'],
  ['خطأ من الخادم', 'The platform had a fault'],
  ['تعذّر الرد', 'No answer came'],
  ['تعذّر النداء', 'The platform could not be reached'],
  ['لم يصل رد مكتمل', 'No complete answer came'],
  ['الشات غير متاح', 'The chat is not available'],
  ['المنصة ردّت بلا نص — الخطوة لم تُحسَب منجزة', 'The platform answered without a text, so the step does not count as done'],
  ['الاستئناف ردّ بلا نص — الخطوة لم تُحسَب منجزة', 'After the approval the platform answered without a text, so the step does not count as done'],
  ['platform-approvals-unavailable', 'The platform’s approvals can’t be read here'],
  ['approval-check-failed', 'The approval could not be checked'],
  ['resume-failed', 'The result of the approved step did not come'],
  ['اكتب طلبك أولًا', 'Write your request first'],
  ['أرسل رسالة أولاً', 'Send a message first'],
  ['نوع الملف غير مدعوم من المنصة', 'The platform does not take this type of file'],
  ['محتوى الملف لا يطابق نوعه المعلن', 'What the file holds does not match its type'],
  ['حجم الملف يتجاوز 80 ميغا', 'The file is larger than 80 MB'],
  ['حد الملف النصي للتحليل 100000 بايت', 'A text file may have 100,000 bytes at most'],
  ['تعذّر الرفع', 'The upload did not complete'],
  ['لم يصل مرجع الملف', 'The platform did not confirm the file'],
  ['تعذّر تحميل الملف', 'The file could not be loaded'],
  ['تعذّر إرفاق الرابط', 'The link could not be attached'],
  ['رابط غير صالح', 'This link is not valid'],
  ['رابط غير صالح — الصيغة https://example.com', 'This link is not valid — it looks like https://example.com'],
]);
