import { beforeAll, expect, test, vi } from 'vitest';
import { showPage } from '../../testing/page';
import { analyseRequest } from './analysis';
import { loadCatalog } from './catalog';
import { fetchLiveInstalled } from './live-skills';

const skill = (id: string, name: string, kind: string) => ({ id, name, kind, description: `${kind}: ${name}` });
const catalog = {
  kinds: {
    ads: { count: 1, exampleName: 'متابعة ميزانية الإعلانات' },
    'data-export': { count: 1, exampleName: 'تصدير ملف CSV' },
    'sales-report': { count: 2, exampleName: 'إجمالي المبيعات من ملف CSV' },
    'text-stats': { count: 1, exampleName: 'عدّ كلمات ملف' },
  },
  skills: [
    skill('a', 'إجمالي المبيعات من ملف CSV', 'sales-report'),
    skill('b', 'عدّ كلمات ملف', 'text-stats'),
    skill('c', 'متابعة ميزانية الإعلانات', 'ads'),
  ],
};

beforeAll(async () => {
  showPage();
  vi.spyOn(window, 'fetch').mockResolvedValueOnce(new Response(JSON.stringify(catalog)));
  await loadCatalog();
});

test('what is close to a wish comes from the device, the closest kind first', async () => {
  const found = analyseRequest('  جمع ملف csv و x  ');
  expect(found.nearestKinds.map(({ kind, score }) => [kind, score])).toEqual([
    ['sales-report', 2],
    ['text-stats', 1],
  ]);
  expect(found.catalogMatches.map(({ id }) => id)).toEqual(['a', 'b']);
  expect(found).toMatchObject({ liveInstalledMatch: null, liveFetched: false });
  expect(found.missing).toEqual(['الحالة الحية لم تُجلب بعد — تحقق من المنصة قبل البناء']);

  await fetchLiveInstalled({ api: async () => ({ skills: [] }) });
  // The comma belongs to its word.
  expect(analyseRequest('المبيعات، المطبخ')).toMatchObject({
    liveInstalledMatch: [],
    missing: [
      'لا مهارة في الكتالوج تطابق هذا الوصف',
      'لا مهارة مثبتة حياً تغطي هذا الطلب',
      'لا نوع قريب واضح — حدّد نوع المهارة يدوياً',
    ],
  });
  expect(() => analyseRequest('جمع ملف المبيعات', 'hosting-setup')).toThrow('مستثنى للأبد');
});
