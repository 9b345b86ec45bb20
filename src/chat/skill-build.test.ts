import { expect, test, vi } from 'vitest';
import { addMessage, newConversation } from '../store/conversations';
import { state } from '../store/live-state';
import { showPage } from '../testing/page';
import { requestSkillBuildForMessage } from './skill-build';

test('two quick taps ask for one skill', async () => {
  showPage();
  state.role = 'user';
  const skillBuildOffer = { description: 'احجز لي طاولة' };
  const message = addMessage(newConversation().id, 'bexaro', 'لا أستطيع', { skillBuildOffer });
  const requestCreation = vi.fn(async () => ({ approvalId: 7 }));
  window.BexaroSkills = { requestCreation };
  const tap = () => requestSkillBuildForMessage(message?.id ?? '');
  await Promise.all([tap(), tap()]);
  expect(requestCreation).toHaveBeenCalledOnce();
  expect(message?.skillBuildRequested).toMatchObject({ approvalId: '7' });
});
