import { expect, test, vi } from 'vitest';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { noteAccountChange } from '../store/account';
import { addMessage, newConversation } from '../store/conversations';
import { state } from '../store/live-state';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { renderChat } from './conversation-view';
import { requestSkillBuildForMessage } from './skill-build';

const skillBuildOffer = { description: 'احجز لي طاولة' };

test('two quick taps ask for one skill', async () => {
  showPage();
  state.role = 'user';
  const message = addMessage(newConversation().id, 'bexaro', 'لا أستطيع', { skillBuildOffer });
  const requestCreation = vi.fn(async () => ({ approvalId: 7 }));
  window.BexaroSkills = { requestCreation };
  const tap = () => requestSkillBuildForMessage(message?.id ?? '');
  await Promise.all([tap(), tap()]);
  expect(requestCreation).toHaveBeenCalledOnce();
  expect(message?.skillBuildRequested).toMatchObject({ approvalId: '7' });
});

test('a conversation that is opened tells what became of the skill that was asked for there', async () => {
  showPage();
  signInAs('a@example.com');
  noteAccountChange();
  const skillBuildRequested = { approvalId: '7', stage: 'requested', status: 'pending_approval' };
  addMessage(newConversation().id, 'bexaro', 'لا أستطيع', { skillBuildOffer, skillBuildRequested });
  const assistantRequests = vi.fn(async () => ({ requests: [], recent: [{ id: 7, status: 'rejected' }] }));
  window.BexaroPlatform = { assistantRequests } as unknown as Window['BexaroPlatform'];
  renderChat();
  expect(byId('chatLog').textContent).toContain(t('skillBuildPending'));
  await vi.waitFor(() => expect(byId('chatLog').textContent).toContain(t('skillBuildRejected')));
  renderChat();
  expect(assistantRequests).toHaveBeenCalledOnce();
});

test.each([false, true])('the next user is not told what became of the request, failed: %s', async (fails) => {
  showPage();
  signInAs('a@example.com');
  const message = addMessage(newConversation().id, 'bexaro', 'لا أستطيع', { skillBuildOffer });
  const requestCreation = async () => {
    signInAs('b@example.com');
    noteAccountChange();
    if (fails) throw new Error('غير متاح');
    return { approvalId: 7 };
  };
  window.BexaroSkills = { requestCreation };
  await requestSkillBuildForMessage(message?.id ?? '');
  expect(byId('toast').textContent?.trim()).toBe('');
});
