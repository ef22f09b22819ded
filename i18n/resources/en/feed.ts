export const feed = {
  postTime: {
    lessThan1Minute: 'Just now',
    lessThan60Minute: '{{minute}} min ago',
    lessThan1Day: '{{hour}} hr ago',
    lessThan2Day: 'Yesterday {{date}}',
    lessThan10Day: '{{day}} days ago',
  },
  hotTradesEmpty: 'No data',
  hotTakeAnalyzeStrategy: 'Analyze Trade Strategy',
  hotTakeAgree: 'Agree',
  hotTakeDisagree: 'Disagree',
  hotTakeAskVelta: 'Ask Velta',
  dailyBrief: {
    sectionTitle: 'Your Daily Portfolio Brief',
    dailyBriefEmpty: 'No daily portfolio brief',
    todayDate: 'Today · {{date}}',
    yesterdayDate: 'Yesterday · {{date}}',
    prevLabel: 'Previous brief',
    nextLabel: 'Next brief',
  },
  favoritesEmpty: 'No saved items yet',
};
