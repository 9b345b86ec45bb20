import { expect, test } from 'vitest';
import { fakeHost } from '../fake-host';
import { endpoints } from '.';

/** What each call sends, and how many seconds it waits. */
const requests = `
saveProfile({"name":"Lian"}) = PATCH /api/auth/profile {"name":"Lian"} 10
saveProfile() = PATCH /api/auth/profile {} 10
saveProfession("nurse") = PATCH /api/auth/profile {"profession":"nurse"} 10
saveProfession() = PATCH /api/auth/profile {"profession":""} 10
saveWorkspaces([{"id":"w1","name":"Home"}]) = PATCH /api/auth/profile {"workspaces":[{"id":"w1","name":"Home"}]} 10
saveWorkspaces("w1") = PATCH /api/auth/profile {"workspaces":[]} 10
saveWipeProtection(true) = PATCH /api/auth/profile {"wipeProtection":true} 10
saveWipeProtection("true") = PATCH /api/auth/profile {"wipeProtection":false} 10
saveDialect("syrian") = PATCH /api/vorla/me/dialect {"dialect":"syrian"} 10
fetchDialect() = GET /api/auth/me 20
fetchWorkspaces() = GET /api/auth/me 20
fetchMyData() = GET /api/vorla/my-data 20
fetchControlView() = GET /api/vorla/control-view 20
fetchHowIWork() = GET /api/vorla/how-i-work 20

fetchPlatformApprovals() = GET /api/approvals?limit=100 20
fetchApprovalPrefs() = GET /api/approvals/prefs 20
saveApprovalPref("gmail.send") = POST /api/approvals/prefs {"action":"gmail.send"} 10
deleteApprovalPref("gmail/send") = DELETE /api/approvals/prefs/gmail%2Fsend 20
decidePlatformApproval("12","once","gmail.send") = POST /api/approvals/12/approve {} 10
decidePlatformApproval(12,"reject","gmail.send") = POST /api/approvals/12/reject {} 10
fetchOpenDecisions() = GET /api/vorla/decisions?status=open 20
answerDecision("d 1",{"choice":"نعم"}) = POST /api/vorla/decisions/d%201/answer {"choice":"نعم"} 10
assistantRequests() = GET /api/assistant/requests 10
resumeAssistantRequest(7,"t1") = POST /api/assistant/requests/7/resume {"thread_id":"t1"} 10
resumeAssistantRequest(7) = POST /api/assistant/requests/7/resume {"thread_id":null} 10
cancelAssistantRequest(7) = POST /api/assistant/requests/7/cancel {} 10

fetchCustomButtons() = GET /api/buttons 20
createCustomButton("Guide",{"kind":"guide"}) = POST /api/buttons {"name":"Guide","action":{"kind":"guide"}} 10
createCustomButton("Guide") = POST /api/buttons {"name":"Guide","action":{}} 10
deleteCustomButton("b1") = DELETE /api/buttons/b1 20
deleteCustomButton(0) = DELETE /api/buttons/ 20

fetchAutomations() = GET /api/automations 20
fetchDueAutomations() = GET /api/automations/due 20
createAutomation("morning_summary","07:30","ignored") = POST /api/automations {"action":"morning_summary","time":"07:30"} 10
createAutomation("chat_reminder","07:30","ماء") = POST /api/automations {"action":"chat_reminder","time":"07:30","note":"ماء"} 10
createAutomation("chat_reminder","07:30","call",{"kind":"once","runAt":"2024-05-01T10:00:00Z"}) = POST /api/automations {"action":"chat_reminder","time":"","kind":"once","runAt":"2024-05-01T10:00:00Z","note":"call"} 10
deleteAutomation("a1") = DELETE /api/automations/a1 20
reportAutomationRun("a1","ok") = POST /api/automations/a1/ran {"status":"ok","detail":""} 10
reportAutomationRun("a1","failed","${'x'.repeat(500)}") = POST /api/automations/a1/ran {"status":"failed","detail":"${'x'.repeat(300)}"} 10

fetchExpertsNow() = GET /api/vorla/experts-now 20
fetchExpertsProgress() = GET /api/vorla/experts-progress 20
fetchExpertCards() = GET /api/vorla/expert-cards 20
fetchExpertAppointments() = GET /api/vorla/expert-appointments 20
createExpertAppointment("legal","Read it") = POST /api/vorla/expert-appointments {"expertId":"legal","task":"Read it"} 10
cancelExpertAppointment(7) = DELETE /api/vorla/expert-appointments/7 20
fetchExpertConsent() = GET /api/vorla/expert-consent 20
saveExpertConsent(false) = PATCH /api/vorla/expert-consent {"granted":false} 10

fetchActivityLog("today",180) = GET /api/vorla/activity-log?filter=today&limit=100&tzOffset=180 20
fetchActivityLog("week",-180.5) = GET /api/vorla/activity-log?filter=all&limit=100&tzOffset=-180 20
fetchActivityLog("yesterday",0) = GET /api/vorla/activity-log?filter=yesterday&limit=100&tzOffset=0 20
fetchActivityLog() = GET /api/vorla/activity-log?filter=all&limit=100 20
fetchActivityLogItem("t/1") = GET /api/vorla/activity-log/t%2F1 20
fetchActivityLogItem(0) = GET /api/vorla/activity-log/0 20
fetchWorkLog() = GET /api/vorla/work-log 20
fetchMorningSummary() = GET /api/vorla/morning-summary 20

fetchGuide() = GET /api/vorla/guide 20
getServerHistory() = GET /api/vorla/assistant/history 10
clearServerHistory() = DELETE /api/vorla/assistant/history 10
fetchAboutEngineer() = GET /api/vorla/about-engineer 20
fetchAvatarOutfit() = GET /api/vorla/avatar-outfit 20
proposeAvatarOutfit() = POST /api/vorla/avatar-outfit/propose {} 10

getLatestAppVersion() = GET /api/vorla/app/latest-version?current=2.0.19 10
reportDeviceHealth({"online":true}) = POST /api/device/health {"online":true} 10
fetchDeviceHealth() = GET /api/device/health 20
fetchDeviceAlerts() = GET /api/device/alerts 20

fetchVorlaFiles() = GET /api/vorla/files 20
setFileVisibility("f1","public") = PATCH /api/vorla/files/f1/visibility {"visibility":"public"} 10
setFileVisibility("f1","PUBLIC") = PATCH /api/vorla/files/f1/visibility {"visibility":"private"} 10
setConversationVisibility("c1","private") = PATCH /api/vorla/conversations/c1/visibility {"visibility":"private"} 10
fetchPublicReview() = GET /api/vorla/public-review 20
fetchDownloadSources() = GET /api/vorla/download-sources 20
requestLimitedDownload("https://a.example/x.pdf","x.pdf") = POST /api/vorla/downloads/request {"url":"https://a.example/x.pdf","filename":"x.pdf"} 10
fetchDownloads() = GET /api/vorla/downloads 20

authConfig() = GET /api/auth/config 10
googleStatus() = GET /api/google/status 10
googleUnlink(7) = DELETE /api/google/accounts/7 10
listConnections() = GET /api/connections 10
removeConnection("a/b") = DELETE /api/connections/a%2Fb 10
createConnectTask("telegram") = POST /api/tasks/connect {"provider":"telegram"} 10
saveConnectionViaTask(7,"telegram") = POST /api/tasks/7/connect {"provider":"telegram","values":{}} 10
saveConnectionViaTask(7,"telegram",{"chatId":"1"}) = POST /api/tasks/7/connect {"provider":"telegram","values":{"chatId":"1"}} 10
fetchLinkedProviders() = GET /api/vorla/providers 20
setLinkedProviderEnabled("groq",1) = PATCH /api/vorla/providers/groq {"enabled":true} 10
fetchSocialLinks() = GET /api/vorla/social-links 20
setSocialNotifications("facebook",false) = PATCH /api/vorla/social-links/facebook/notifications {"enabled":false} 10
`;

const table = requests.split('\n').filter(Boolean).map(readLine);
const operations = endpoints as unknown as Record<string, (...args: unknown[]) => Promise<unknown>>;

test.each(table)('$call sends $request', async ({ name, args, to, body, seconds }) => {
  const sent = fakeHost({ [to]: [{ body: {} }] });
  await operations[name]?.(...args);
  const headers = body ? { 'Content-Type': 'application/json' } : {};
  expect(sent).toEqual([{ to, headers, body, timeoutMs: seconds * 1000 }]);
});

test('every operation stands in the table', () => {
  expect(Object.keys(operations).filter((name) => !table.some((row) => row.name === name))).toEqual([]);
});

test.each([
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '[{"id":"w1"}]' } }, [{ id: 'w1' }]],
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '{"id":"w1"}' } }, []],
  ['fetchWorkspaces', 'GET /api/auth/me', { user: { workspaces: '[{"id"' } }, []],
  ['fetchDialect', 'GET /api/auth/me', { user: { dialect: 'gulf' } }, 'gulf'],
  ['fetchDialect', 'GET /api/auth/me', { user: { dialect: 7 } }, null],
  ['fetchCustomButtons', 'GET /api/buttons', { buttons: [{ id: 'b1' }] }, [{ id: 'b1' }]],
  ['fetchCustomButtons', 'GET /api/buttons', { buttons: 'none' }, []],
  ['fetchActivityLog', 'GET /api/vorla/activity-log?filter=all&limit=100', '', { items: [], total: 0 }],
  ['fetchActivityLogItem', 'GET /api/vorla/activity-log/', {}, null],
])('%s reads the reply to %s', async (name, to, body, expected) => {
  fakeHost({ [to]: [{ body }] });
  expect(await operations[name]?.()).toEqual(expected);
});

test('a kind of act is approved for good only when the platform remembers it', async () => {
  const sent = fakeHost({ 'POST /api/approvals/prefs': [200, 500], 'POST /api/approvals/12/approve': [200] });
  await endpoints.decidePlatformApproval(12, 'always', 'gmail.send');
  await expect(endpoints.decidePlatformApproval(12, 'always', 'gmail.send')).rejects.toMatchObject({ status: 500 });
  await expect(operations.decidePlatformApproval?.('abc', 'once')).rejects.toThrow('missing approval id');
  const preference = 'POST /api/approvals/prefs';
  expect(sent.map(({ to }) => to)).toEqual([preference, 'POST /api/approvals/12/approve', preference]);
});

function readLine(line: string) {
  const [, call = '', name = '', args, request, to = '', body = null, seconds] =
    /^((\w+)\((.*)\)) = ((\w+ \S+)(?: (.+))?) (\d+)$/.exec(line) ?? [];
  return { call, request, name, args: JSON.parse(`[${args}]`), to, body, seconds: Number(seconds) };
}
