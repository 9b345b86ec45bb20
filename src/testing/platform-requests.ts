/** What each operation of the platform client sends, and how many seconds it waits. Both sides are held to it. */
export const requests = `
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

fetchMemoryItems() = GET /api/memory/items?status=all 20
deleteMemoryItem(7) = DELETE /api/memory/items/7 20
saveMemoryItem("milk") = POST /api/memory/items {"text":"milk","category":"tasks"} 10
saveMemoryItem("milk","food") = POST /api/memory/items {"text":"milk","category":"food"} 10
fetchMemorySettings() = GET /api/memory/settings 20
saveMemorySettings({"note":"x"}) = PUT /api/memory/settings {"note":"x"} 10
fetchMemoryDuplicates() = GET /api/memory/duplicates 20
dismissMemoryDuplicates("k1") = POST /api/memory/duplicates/dismiss {"key":"k1"} 10
fetchHabitSuggestions() = GET /api/memory/habit-suggestions 20

fetchNotebooks() = GET /api/vorla/notebooks 20
createNotebookOnPlatform("Trip",["c1"]) = POST /api/vorla/notebooks {"title":"Trip","chatIds":["c1"]} 10
createNotebookOnPlatform("Trip","c1") = POST /api/vorla/notebooks {"title":"Trip","chatIds":[]} 10

fetchGoals() = GET /api/vorla/goals 20
createGoalOnPlatform() = POST /api/vorla/goals {"title":"","category":"other","description":"","answers":{},"progress":0,"done":false} 10
createGoalOnPlatform({"title":"Run","category":"health","desc":"","description":"5 km","answers":{"q1":"why"},"progress":"30","done":1}) = POST /api/vorla/goals {"title":"Run","category":"health","description":"5 km","answers":{"q1":"why"},"progress":30,"done":false} 10
updateGoalOnPlatform(7,{"note":"x"}) = PATCH /api/vorla/goals/7 {"note":"x"} 10
deleteGoalOnPlatform(7) = DELETE /api/vorla/goals/7 20
deleteGoalOnPlatform("a/b") = DELETE /api/vorla/goals/a%2Fb 20
deleteGoalOnPlatform() = DELETE /api/vorla/goals/ 20

fetchUserTasks() = GET /api/vorla/user-tasks 20
saveUserTask({"note":"x"}) = POST /api/vorla/user-tasks {"note":"x"} 10
updateUserTask(7,{"note":"x"}) = PATCH /api/vorla/user-tasks/7 {"note":"x"} 10
deleteUserTask(7) = DELETE /api/vorla/user-tasks/7 20
fetchTaskAchievements() = GET /api/vorla/user-tasks/achievements 20

fetchSpacePins() = GET /api/vorla/space-pins 20
createSpacePin({"kind":"notebook","refId":7}) = POST /api/vorla/space-pins {"kind":"notebook","refId":"7","title":""} 10
deleteSpacePin(7) = DELETE /api/vorla/space-pins/7 20

fetchQuietPrefs() = GET /api/vorla/quiet 20
saveQuietPrefs({"note":"x"}) = PATCH /api/vorla/quiet {"note":"x"} 10
notifyQuiet({"note":"x"}) = POST /api/vorla/quiet/notify {"note":"x"} 10
fetchDeferredNotifications() = GET /api/vorla/quiet/deferred 20
deliverDeferredNotification(7) = POST /api/vorla/quiet/deferred/7/deliver {} 10
fetchQuietDigest() = GET /api/vorla/quiet/digest 20

fetchRequestQueue() = GET /api/vorla/request-queue 20
fetchQueueItem(7) = GET /api/vorla/request-queue/7 20
enqueueRequest({"note":"x"}) = POST /api/vorla/request-queue {"note":"x"} 10
claimRequest(7) = POST /api/vorla/request-queue/7/claim {} 10
claimRequest() = POST /api/vorla/request-queue//claim {} 10
completeRequest(7,{"note":"x"}) = POST /api/vorla/request-queue/7/complete {"note":"x"} 10

fetchEmailDashboard() = GET /api/vorla/email-dashboard 20
checkEmailFollowup("a@b.jo","offer & price") = GET /api/vorla/email-followup?email=a%40b.jo&subject=offer%20%26%20price 20
checkEmailFollowup() = GET /api/vorla/email-followup?email= 20

fetchProfessionActions() = GET /api/vorla/profession-actions 20
fetchProfessionStudy() = GET /api/vorla/profession-study 20
saveProfessionStudy({"note":"x"}) = PATCH /api/vorla/profession-study {"note":"x"} 10
setStudyProgress("i1",true) = POST /api/vorla/profession-study/progress {"itemId":"i1","done":true} 10
reviewProfessionStudy() = POST /api/vorla/profession-study/review {} 10
fetchProfessionIdeas() = GET /api/vorla/profession-ideas 20
dismissProfessionIdea("i1") = POST /api/vorla/profession-ideas/dismiss {"ideaId":"i1"} 10
fetchSmallBusinessIdeas() = GET /api/vorla/small-business-ideas 20
dismissSmallBusinessIdea("i1") = POST /api/vorla/small-business-ideas/dismiss {"ideaId":"i1"} 10

fetchHairColors() = GET /api/vorla/hair-tools/colors 20
saveHairColor({"note":"x"}) = POST /api/vorla/hair-tools/colors {"note":"x"} 10
deleteHairColor(7) = DELETE /api/vorla/hair-tools/colors/7 20
fetchDyeMixes() = GET /api/vorla/hair-tools/mixes 20
saveDyeMix({"note":"x"}) = POST /api/vorla/hair-tools/mixes {"note":"x"} 10
deleteDyeMix(7) = DELETE /api/vorla/hair-tools/mixes/7 20

fetchRecipes(true) = GET /api/vorla/recipes?quick=1 20
fetchRecipes(false) = GET /api/vorla/recipes 20
saveRecipe({"name":"Soup","quick":true}) = POST /api/vorla/recipes {"action":"add","name":"Soup","quick":true} 10
deleteRecipe(7) = POST /api/vorla/recipes {"action":"delete","id":7} 10

fetchUserAssets() = GET /api/vorla/user-assets 20
saveUserAsset({"name":"Passport"}) = POST /api/vorla/user-assets {"action":"add","name":"Passport"} 10
deleteUserAsset(7) = POST /api/vorla/user-assets {"action":"delete","id":7} 10

fetchCarMaintenance() = GET /api/vorla/car-maintenance 20
saveCarMaintenance({"km":9000}) = POST /api/vorla/car-maintenance {"action":"add","km":9000} 10
deleteCarMaintenance(7) = POST /api/vorla/car-maintenance {"action":"delete","id":7} 10

fetchHouseholdBudget("2024-05") = GET /api/vorla/household-budget?month=2024-05 20
fetchHouseholdBudget("") = GET /api/vorla/household-budget 20
saveHouseholdBudget({"note":"x"}) = POST /api/vorla/household-budget/budget {"note":"x"} 10
saveHouseholdExpense({"note":"x"}) = POST /api/vorla/household-budget/expenses {"note":"x"} 10
deleteHouseholdExpense(7) = DELETE /api/vorla/household-budget/expenses/7 20

fetchHouseholdShopping() = GET /api/vorla/household-shopping 20
saveShoppingItem({"note":"x"}) = POST /api/vorla/household-shopping {"note":"x"} 10
setShoppingBought(7,true) = PATCH /api/vorla/household-shopping/7 {"bought":true} 10
deleteShoppingItem(7) = DELETE /api/vorla/household-shopping/7 20
fetchHouseholdOrders() = GET /api/vorla/household-orders 20
saveHouseholdOrder({"note":"x"}) = POST /api/vorla/household-orders {"note":"x"} 10

fetchHousewifeSummary() = GET /api/vorla/housewife-summary 20

fetchKidsAppointments() = GET /api/vorla/kids-appointments 20
saveKidsAppointment({"note":"x"}) = POST /api/vorla/kids-appointments {"note":"x"} 10
deleteKidsAppointment(7) = DELETE /api/vorla/kids-appointments/7 null 10

fetchAttendanceEmployees() = GET /api/vorla/attendance/employees 20
saveAttendanceEmployee({"note":"x"}) = POST /api/vorla/attendance/employees {"note":"x"} 10
updateAttendanceEmployee(7,{"note":"x"}) = PUT /api/vorla/attendance/employees/7 {"note":"x"} 10
deleteAttendanceEmployee(7) = DELETE /api/vorla/attendance/employees/7 null 10
fetchAttendancePolicy() = GET /api/vorla/attendance/policy 20
saveAttendancePolicy({"note":"x"}) = POST /api/vorla/attendance/policy {"note":"x"} 10
fetchAttendanceRecords("2024-05-01","2024-05-31") = GET /api/vorla/attendance/records?from=2024-05-01&to=2024-05-31 20
fetchAttendanceRecords("","2024-05-31") = GET /api/vorla/attendance/records?to=2024-05-31 20
saveAttendanceRecord({"note":"x"}) = POST /api/vorla/attendance/records {"note":"x"} 10
deleteAttendanceRecord(7) = DELETE /api/vorla/attendance/records/7 null 10
fetchAttendanceAdjustments() = GET /api/vorla/attendance/adjustments 20
saveAttendanceAdjustment({"note":"x"}) = POST /api/vorla/attendance/adjustments {"note":"x"} 10
decideAttendanceAdjustment(7,true) = POST /api/vorla/attendance/adjustments/7/approve {} 10
decideAttendanceAdjustment(7,false) = POST /api/vorla/attendance/adjustments/7/reject {} 10
fetchAttendanceDaily("2024-05-01") = GET /api/vorla/attendance/reports/daily?date=2024-05-01 20
fetchAttendanceDaily() = GET /api/vorla/attendance/reports/daily?date= 20
fetchAttendanceWeekly("2024-05-01") = GET /api/vorla/attendance/reports/weekly?weekStart=2024-05-01 20
fetchAttendanceAnalytics() = GET /api/vorla/attendance/analytics 20
fetchAttendanceAnalytics("2024-05-01") = GET /api/vorla/attendance/analytics?from=2024-05-01 20
fetchAttendanceSwaps() = GET /api/vorla/attendance/analytics/swaps 20
fetchAttendanceSwaps("2024-05-01") = GET /api/vorla/attendance/analytics/swaps?date=2024-05-01 20
fetchAttendanceFollowup(7) = GET /api/vorla/attendance/analytics/followup/7 20
fetchAttendanceProfession("baker") = GET /api/vorla/attendance/analytics/profession?profession=baker 20

fetchDesigns() = GET /api/vorla/designs 20
deleteDesign(7) = DELETE /api/vorla/designs/7 null 10

setHouseholdOrderStatus(7,"shipped") = PATCH /api/vorla/household-orders/7 {"status":"shipped"} 10
setHouseholdOrderStatus() = PATCH /api/vorla/household-orders/ {"status":""} 10
deleteHouseholdOrder(7) = DELETE /api/vorla/household-orders/7 20
fetchHouseholdBills() = GET /api/vorla/household-bills 20
saveHouseholdBill({"note":"x"}) = POST /api/vorla/household-bills {"note":"x"} 10
setHouseholdBillPaid(7,1) = PATCH /api/vorla/household-bills/7 {"paid":true} 10
setHouseholdBillPaid(7) = PATCH /api/vorla/household-bills/7 {"paid":false} 10
deleteHouseholdBill(7) = DELETE /api/vorla/household-bills/7 20
fetchHealthHabits() = GET /api/vorla/health-habits 20
saveHealthHabit({"note":"x"}) = POST /api/vorla/health-habits {"note":"x"} 10
deleteHealthHabit(7) = DELETE /api/vorla/health-habits/7 20

fetchProactive() = GET /api/vorla/proactive 20
dismissProactive("s1") = POST /api/vorla/proactive/dismiss {"suggestionId":"s1"} 10
setProactiveEnabled(false) = PATCH /api/vorla/proactive/prefs {"enabled":false} 10

fetchTour() = GET /api/vorla/tour 20
markTourSeen() = POST /api/vorla/tour/seen {} 10
fetchIdentityAccess() = GET /api/vorla/identity-access 20
logIdentityAccess("soul") = POST /api/vorla/identity-access/log {"kind":"soul"} 10
addIntroMemoryItem("Lian") = POST /api/memory/items/intro {"text":"Lian","category":"preferences"} 10
fetchModes() = GET /api/vorla/modes 20
saveModes({"note":"x"}) = POST /api/vorla/modes {"note":"x"} 20
fetchMarketPrices({"barcode":"629","q":"rice & oil"}) = GET /api/vorla/market-prices?q=rice%20%26%20oil&barcode=629 20
fetchMarketPrices() = GET /api/vorla/market-prices 20
fetchLatestMarketPrice("rice") = GET /api/vorla/market-prices/latest?q=rice 20
fetchLatestMarketPrice() = GET /api/vorla/market-prices/latest?q= 20
saveMarketPrice({"note":"x"}) = POST /api/vorla/market-prices {"note":"x"} 20
deleteMarketPrice(7) = POST /api/vorla/market-prices {"action":"delete","id":7} 20
fetchMeals("2024-05-01") = GET /api/vorla/batch11a/meals?day=2024-05-01 20
fetchMeals() = GET /api/vorla/batch11a/meals 20
saveMeal({"note":"x"}) = POST /api/vorla/batch11a/meals {"note":"x"} 20
fetchHabits() = GET /api/vorla/batch11a/habits 20
saveHabit({"note":"x"}) = POST /api/vorla/batch11a/habits {"note":"x"} 20
checkinHabit(7,{"note":"x"}) = POST /api/vorla/batch11a/habits/7/checkin {"note":"x"} 20
fetchDayPlan("2024-05-01") = GET /api/vorla/batch11a/day-plan?day=2024-05-01 20
fetchDayPlan() = GET /api/vorla/batch11a/day-plan 20
saveDayPlan({"note":"x"}) = POST /api/vorla/batch11a/day-plan {"note":"x"} 20
gatherDayPlan("2024-05-01") = POST /api/vorla/batch11a/day-plan/gather {"day":"2024-05-01"} 20
fetchImports() = GET /api/vorla/batch11a/imports 20
saveImport({"note":"x"}) = POST /api/vorla/batch11a/imports {"note":"x"} 20
setImportStatus(7,"approve") = POST /api/vorla/batch11a/imports/7 {"action":"approve"} 20
fetchSiteCopies() = GET /api/vorla/batch11a/site-copies 20
saveSiteCopy({"note":"x"}) = POST /api/vorla/batch11a/site-copies {"note":"x"} 20
fetchInbox() = GET /api/vorla/batch11a/inbox 20
saveInboxDecision({"note":"x"}) = POST /api/vorla/batch11a/inbox/decisions {"note":"x"} 20
saveMutedSender({"note":"x"}) = POST /api/vorla/batch11a/inbox/muted {"note":"x"} 20
previewInbox() = POST /api/vorla/batch11a/inbox/preview {} 20

fetchSavingsPurchases() = GET /api/vorla/savings/purchases 20
saveSavingsPurchase({"note":"x"}) = POST /api/vorla/savings/purchases {"note":"x"} 20
fetchSavingsRefunds() = GET /api/vorla/savings/refunds 20
checkSavingsPriceDrop({"note":"x"}) = POST /api/vorla/savings/refunds/check {"note":"x"} 20
decideSavingsRefund(7,"approved") = PATCH /api/vorla/savings/refunds/7 {"decision":"approved"} 10

fetchSavingsGoals() = GET /api/vorla/savings/savings-goals 20
saveSavingsGoal({"note":"x"}) = POST /api/vorla/savings/savings-goals {"note":"x"} 20
depositSavingsGoal(7,25) = POST /api/vorla/savings/savings-goals/7/deposit {"amount":25} 10
fetchSavingsExpenses(7) = GET /api/vorla/savings/savings-goals/7/expenses 20
saveSavingsExpense(7,{"note":"x"}) = POST /api/vorla/savings/savings-goals/7/expenses {"note":"x"} 20
fetchSavingsGoalSummary(7) = GET /api/vorla/savings/savings-goals/7/summary 20

fetchSavingsBills() = GET /api/vorla/savings/bills 20
saveSavingsBill({"note":"x"}) = POST /api/vorla/savings/bills {"note":"x"} 20
fetchSavingsBillCompare(7) = GET /api/vorla/savings/bills/7/compare 20
saveSavingsPlan(7,{"note":"x"}) = POST /api/vorla/savings/bills/7/plans {"note":"x"} 20
saveSavingsDraft(7,{"note":"x"}) = POST /api/vorla/savings/bills/7/negotiation-drafts {"note":"x"} 20

fetchSavingsSubscriptions() = GET /api/vorla/savings/subscriptions 20
saveSavingsSubscription({"note":"x"}) = POST /api/vorla/savings/subscriptions {"note":"x"} 20
updateSavingsSubscription(7,{"note":"x"}) = PATCH /api/vorla/savings/subscriptions/7 {"note":"x"} 10

fetchSavingsComparisons() = GET /api/vorla/savings/comparisons 20
saveSavingsComparison({"note":"x"}) = POST /api/vorla/savings/comparisons {"note":"x"} 20
fetchSavingsComparisonDetail(7) = GET /api/vorla/savings/comparisons/7 20
saveSavingsComparisonOption(7,{"note":"x"}) = POST /api/vorla/savings/comparisons/7/options {"note":"x"} 20
reviewSavingsComparison(7,"approved") = PATCH /api/vorla/savings/comparisons/7/review {"review":"approved"} 10

fetchShopProfile() = GET /api/vorla/batch12a/shop-profile 20
saveShopProfile({"note":"x"}) = POST /api/vorla/batch12a/shop-profile {"note":"x"} 20
saveShopProfile() = POST /api/vorla/batch12a/shop-profile {} 20
fetchShopOutfits() = GET /api/vorla/batch12a/outfits 20
saveShopOutfit({"note":"x"}) = POST /api/vorla/batch12a/outfits {"note":"x"} 20
deleteShopOutfit(7) = DELETE /api/vorla/batch12a/outfits/7 20

fetchFeatureComparisons() = GET /api/vorla/batch12a/feature-comparisons 20
saveFeatureComparison({"note":"x"}) = POST /api/vorla/batch12a/feature-comparisons {"note":"x"} 20
fetchFeatureComparisonDetail(7) = GET /api/vorla/batch12a/feature-comparisons/7 20
saveFeatureOption(7,{"note":"x"}) = POST /api/vorla/batch12a/feature-comparisons/7/options {"note":"x"} 20
fetchMarketListings() = GET /api/vorla/batch12a/market-listings 20
saveMarketListing({"note":"x"}) = POST /api/vorla/batch12a/market-listings {"note":"x"} 20
updateMarketListing(7,{"note":"x"}) = PATCH /api/vorla/batch12a/market-listings/7 {"note":"x"} 10
saveMarketDraft(7,{"note":"x"}) = POST /api/vorla/batch12a/market-listings/7/drafts {"note":"x"} 20
reviewMarketDraft(7,"approved") = PATCH /api/vorla/batch12a/market-drafts/7/review {"review":"approved"} 10
fetchPickups() = GET /api/vorla/batch12a/pickups 20
savePickup({"note":"x"}) = POST /api/vorla/batch12a/pickups {"note":"x"} 20
updatePickup(7,{"note":"x"}) = PATCH /api/vorla/batch12a/pickups/7 {"note":"x"} 10

fetchInsurancePolicies() = GET /api/vorla/batch12a/insurance-policies 20
saveInsurancePolicy({"note":"x"}) = POST /api/vorla/batch12a/insurance-policies {"note":"x"} 20
fetchInsuranceCompare() = GET /api/vorla/batch12a/insurance-policies/compare 20
reviewInsurancePolicy(7,"approved") = PATCH /api/vorla/batch12a/insurance-policies/7/review {"review":"approved"} 10
fetchRooms() = GET /api/vorla/batch12a/rooms 20
saveRoom({"note":"x"}) = POST /api/vorla/batch12a/rooms {"note":"x"} 20
fetchRoomDetail(7) = GET /api/vorla/batch12a/rooms/7 20
saveRoomItem(7,{"note":"x"}) = POST /api/vorla/batch12a/rooms/7/items {"note":"x"} 20
updateRoomItem(7,{"note":"x"}) = PATCH /api/vorla/batch12a/room-items/7 {"note":"x"} 10
deleteRoomItem(7) = DELETE /api/vorla/batch12a/room-items/7 20

fetchNews() = GET /api/vorla/news 20
addNewsCard({"title":"Fair"}) = POST /api/vorla/news {"action":"add","title":"Fair"} 20
likeNewsCard("n1") = POST /api/vorla/news {"action":"like","id":"n1"} 20
discussNewsCard("n1","Good") = POST /api/vorla/news {"action":"discuss","id":"n1","text":"Good"} 20
setNewsFilter("liked") = POST /api/vorla/news {"action":"setFilter","filter":"liked"} 20
deleteNewsCard("n1") = POST /api/vorla/news {"action":"delete","id":"n1"} 20
convertNewsCard("n1") = POST /api/vorla/news {"action":"convert","id":"n1"} 20

fetchBrowserStatus() = GET /api/vorla/browser-status 20
fetchPlayPodcasts() = GET /api/vorla/play/podcasts 20
savePlayPodcast({"note":"x"}) = POST /api/vorla/play/podcasts {"note":"x"} 20
fetchPlayGames() = GET /api/vorla/play/games 20
savePlayGameResult({"note":"x"}) = POST /api/vorla/play/games/result {"note":"x"} 20
fetchPlayCrossword() = GET /api/vorla/play/crossword 20
fetchPlayCrossword("2024-05-01") = GET /api/vorla/play/crossword?date=2024-05-01 20
fetchPlayWords() = GET /api/vorla/play/crossword/words 20
savePlayWord({"note":"x"}) = POST /api/vorla/play/crossword/words {"note":"x"} 20
savePlayCrosswordProgress({"note":"x"}) = POST /api/vorla/play/crossword/progress {"note":"x"} 20

fetchTravelFlights() = GET /api/vorla/travel/flights 20
saveTravelFlight({"note":"x"}) = POST /api/vorla/travel/flights {"note":"x"} 20
updateTravelFlightStatus(7,"late") = PATCH /api/vorla/travel/flights/7/status {"statusText":"late"} 10
deleteTravelFlight(7) = DELETE /api/vorla/travel/flights/7 20
fetchTravelHotels() = GET /api/vorla/travel/hotels 20
saveTravelHotel({"note":"x"}) = POST /api/vorla/travel/hotels {"note":"x"} 20
reviewTravelHotel(7,"approved") = PATCH /api/vorla/travel/hotels/7/review {"review":"approved"} 10
deleteTravelHotel(7) = DELETE /api/vorla/travel/hotels/7 20
fetchTravelArtists() = GET /api/vorla/travel/artists 20
saveTravelArtist({"note":"x"}) = POST /api/vorla/travel/artists {"note":"x"} 20
setTravelArtistFollowed(7,false) = PATCH /api/vorla/travel/artists/7/follow {"followed":false} 10
setTravelArtistOnSale(7,true) = PATCH /api/vorla/travel/artists/7/on-sale {"onSale":true} 10
reviewTravelArtist(7,{"note":"x"}) = PATCH /api/vorla/travel/artists/7/review {"note":"x"} 10
deleteTravelArtist(7) = DELETE /api/vorla/travel/artists/7 20

fetchTravelPlaces() = GET /api/vorla/travel/places 20
saveTravelPlace({"note":"x"}) = POST /api/vorla/travel/places {"note":"x"} 20
deleteTravelPlace(7) = DELETE /api/vorla/travel/places/7 20
fetchTravelMorningDigest() = GET /api/vorla/travel/morning-digest 20
fetchTravelEvents() = GET /api/vorla/travel/weekend-events 20
saveTravelEvent({"note":"x"}) = POST /api/vorla/travel/weekend-events {"note":"x"} 20
setTravelEventCalendar(7,{"note":"x"}) = PATCH /api/vorla/travel/weekend-events/7/calendar {"note":"x"} 10
reviewTravelEvent(7,{"note":"x"}) = PATCH /api/vorla/travel/weekend-events/7/review {"note":"x"} 10
deleteTravelEvent(7) = DELETE /api/vorla/travel/weekend-events/7 20
`;
