import { beforeEach, expect, test } from 'vitest';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { analyseTask, buildPrompt, createRun } from './planning';
import { EXPERTS } from './roster';
import { deleteRun, listRuns } from './runs';

beforeEach(() => {
  replaceState(blankState());
  for (const run of listRuns()) {
    run.status = 'cancelled';
    deleteRun(run.id);
  }
});

test.each([
  ['xyz', ['research'], 2, false],
  ['قارن سعر الطحين هذه المرة', ['logic', 'research', 'business'], 6, false],
  ['ابحث عن مطعم', ['web-search', 'research'], 4, false],
  ['تطبيق', ['fullstack', 'mobile'], 4, false],
  ['اصنع موقع ويب وانشره', ['web-builder', 'fullstack'], 6, true],
  ['غير واضح', ['research'], 3, true],
  ['two posters', ['research'], 2, false],
])('the task «%s» goes to %s', (task, experts, steps, sensitive) => {
  const plan = analyseTask(task);
  expect(plan.experts.map(({ id }) => id)).toEqual(experts);
  expect(plan.steps).toHaveLength(steps);
  expect(plan.steps.at(-1)?.sensitive).toBe(sensitive);
});

test.each([
  [
    true,
    ['ابعت رسالة لسامر', 'وابعثها اليوم', 'امسح القائمة', 'كنسل الحجز', 'ألغي الموعد', 'الغي الموعد', 'حوّل المبلغ'],
  ],
  [true, ['حول 500 لسامر', '«حول المبلغ»', 'تحويل 500 لسامر', 'سدد الفاتورة', 'سدِّد الفاتورة']],
  [true, ['رجاء حول 500 لسامر', 'بدي احول المبلغ', 'لو سمحت حوللي', 'حواله لسامر', 'تسديد الفاتورة']],
  [true, ['ألغ الموعد', 'وألغِ الحجز', 'الغاء الاشتراك', 'إلغاء الاشتراك', 'احجز طاولة', 'اشترِ هدية']],
  [true, ['اطلب بيتزا', 'اتصل بأمي', 'ذكّرني بالموعد']],
  [true, ['كليك لسامر 20 دينار', 'اشحن خط زين', 'ردّ على إيميل البنك', 'CliQ Samer 20 dinars', 'Reply to the bank']],
  [true, ['Book a table', 'buy flour', 'cancel it', 'Transfer 500 dinars', 'Order a pizza', 'remind me']],
  [
    false,
    [
      'سجّل الغياب',
      'اكتب حول المدينة',
      'بحث حول السياحة في 2026',
      'قارن شركات الشحن',
      'رتّب الأحوال',
      'اجمع المبالغ',
      'سعر الغاز',
      'Find a book',
      'Sort them in order',
      'اكتب المتطلبات',
      'Design Facebook ads',
    ],
  ],
])('whether a task acts outside is seen in its words (%s)', (acts, tasks) => {
  expect(tasks.filter((task) => analyseTask(task).sensitiveTask !== acts)).toEqual([]);
});

test('a task stands in every step as it was typed, and the last finished run only where runs are compared', () => {
  const [plain, compared] = [analyseTask(" Save $& and $$ and $' "), analyseTask('قارن هذه المرة')];
  for (const { instruction } of plain.steps) expect(instruction).toContain("Save $& and $$ and $'");
  expect(compared.steps[0]?.instruction).toContain('هذه أول مقارنة');

  const earlier = createRun('عدّ الأرغفة', analyseTask('عدّ الأرغفة'));
  const [step] = earlier.steps;
  Object.assign(step ?? {}, { status: 'done', evidence: { reply: 'مئة رغيف', source: null, model: null } });
  earlier.status = 'completed';
  createRun('لم تنته', analyseTask('لم تنته'));
  const { steps } = analyseTask('قارن هذه المرة');
  expect(steps[0]?.instruction).toContain('التشغيل السابق «عدّ الأرغفة»');
  expect(steps[0]?.instruction).toContain('[done]: مئة رغيف');
  expect(steps.filter(({ instruction }) => instruction.includes('مئة رغيف'))).toHaveLength(2);
});

test('a step is asked of the expert whom the user has chosen for it', () => {
  const run = createRun(`خطة ${'ط'.repeat(300)}`, analyseTask('تسويق'));
  const [step] = run.steps;
  if (!step) throw new Error('No step');
  Object.assign(step, { expertId: 'security', instruction: 'افحص الخطة' });
  const lines = buildPrompt(run, step).split('\n');
  expect(lines).toHaveLength(5);
  expect(lines[0]).toContain('خبير أمن سيبراني');
  expect(lines[2]).toHaveLength('المهمة: '.length + 200);
  expect(lines[3]).toBe('الخطوة المطلوبة (نفّذ هذه الخطوة فقط): افحص الخطة');
});

test('every template has the place of the task', () => {
  for (const { steps } of EXPERTS) {
    for (const { instruction } of steps) expect(instruction.split('{task}')).toHaveLength(2);
  }
});
