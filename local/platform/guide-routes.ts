import type { UsageGuide } from '../../src/platform/endpoints/assistant';
import type { Route } from './route';

const SECTIONS: UsageGuide['sections'] = [
  {
    area: 'المحادثة',
    services: [
      service('chat', 'اسأل بكسارو', 'أجوبة قصيرة بلغتك', 'لخّص لي هذا النص'),
      service('voice', 'تكلّم بدل الكتابة', 'اضغط الميكروفون وتكلّم', 'ذكّرني بموعد الطبيب'),
    ],
  },
  {
    area: 'يومك',
    services: [
      service('tasks', 'المهام', 'قائمة واحدة على كل أجهزتك', 'أضف مهمة: شراء الخبز'),
      service('automations', 'الأتمتة', 'تذكير أو ملخص كل يوم في وقته', 'ملخص الصباح الساعة 07:30'),
    ],
  },
  {
    area: 'حسابك',
    services: [
      service('memory', 'الذاكرة', 'ما يتذكّره بكسارو عنك، وتحذف منه ما تشاء', 'تذكّر أنني أفضّل الشاي'),
      service('approvals', 'ديوان الموافقات', 'لا يُنفَّذ شيء مهم قبل أن توافق', 'ما الطلبات التي تنتظرني؟'),
    ],
  },
];

/** What people can ask for. A guest may read it too. */
export const guideRoutes: Route[] = [
  {
    method: 'GET',
    path: '/api/vorla/guide',
    handle({ visitor }) {
      const total = SECTIONS.reduce((sum, { services }) => sum + services.length, 0);
      const guide: UsageGuide = {
        personalized: visitor !== undefined,
        userName: visitor?.name ?? '',
        total,
        sections: SECTIONS,
      };
      return { body: { ok: true, ...guide } };
    },
  },
];

function service(route: string, title: string, summary: string, example: string) {
  return { route, title, summary, example };
}
