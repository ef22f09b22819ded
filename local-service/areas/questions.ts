import { data, done } from '../replies';
import type { Call } from '../router';
import type { ServiceParts } from '../serviceParts';
import type { StartValue } from '../serviceState';
import { accountData, callingUser, PRO_USER, startUser } from './accounts';
import { refuseOthers } from './profile';

const PRO_WAITLIST = 1;
const ONBOARDING = 2;

const QUINTARA_USER = {
  title: 'Do you have a Quintara account?',
  props: { required: true },
  options: [
    { value: '1', label: 'Yes' },
    { value: '0', label: 'No' },
  ],
};

const FIELDS: Record<number, Record<string, object>> = {
  [ONBOARDING]: {
    experience: { title: 'How experienced are you?' },
    assetFocus: { title: 'Which markets do you follow?' },
    styleGoal: { title: 'How do you like to invest?' },
    findUs: { title: 'How did you find us?' },
  },
  [PRO_WAITLIST]: {
    email: { title: 'E-mail', props: { required: true, placeholder: 'you@example.com' } },
    phoneNumber: { title: 'Phone number', props: { required: false } },
    isQV: QUINTARA_USER,
    masterAccountId: {},
    platform: {},
    app_version: {},
    region: {},
    locale: {},
    source_channel: {},
    waitlist_position: {},
    trial_card_eligible: {},
    trial_card_status: {},
  },
};

const questionsOf = (type: number) =>
  Object.entries(FIELDS[type] ?? {}).map(([field, uiSchema], index) => ({
    id: type * 100 + index,
    questionType: type,
    field,
    available: true,
    uiSchema: JSON.stringify(uiSchema),
  }));

/** Question ids with their answers. */
type Answers = Map<unknown, unknown>;

function questionData(start: StartValue) {
  const answers = start<Record<string, string>>('onboarding', {
    experience: '2',
    assetFocus: '["1","4"]',
    styleGoal: '["1"]',
    findUs: '7',
  });
  const answered = questionsOf(ONBOARDING).filter(({ field }) => answers[field]);
  const ann: Answers = new Map(answered.map(({ id, field }) => [id, answers[field]]));
  return new Map([
    [startUser(start).userId, ann],
    [PRO_USER.userId, new Map(ann)],
  ]);
}

/** Question sets, and each user's answers to them. */
export function questions({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const known = state.part(questionData);

  function answersOf({ headers }: Call) {
    const user = callingUser(accounts(), headers);
    refuseOthers(user, headers.userid);
    const answers: Answers = known().get(user.userId) ?? new Map();
    known().set(user.userId, answers);
    return answers;
  }

  routes.signed('GET /configuration/api/question', ({ query }) => data(questionsOf(Number(query.get('questionType')))));

  routes.signed('GET /configuration/api/question/answers', (call) =>
    data([...answersOf(call)].map(([questionId, answer]) => ({ questionId, answer }))),
  );

  routes.signed('POST /configuration/api/question/answers', (call) => {
    const answers = answersOf(call);
    for (const { questionId, answer } of Object.values(call.body) as { questionId: unknown; answer: unknown }[]) {
      answers.set(questionId, answer);
    }
    return done();
  });
}
