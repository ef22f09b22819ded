/*
 * Loads a question set by its type, and reads or stores one person's answers. Both answer calls go
 * to the same address and name the person in the `userId` header, not in the path.
 */
import { BaseApi } from './BaseApi';
import type { ConfigurationQuestionType } from './enums';
import { withQuery } from './queries';
import { type ConfigurationQuestionAnswer, serializeConfigurationQuestionAnswer } from './questionAnswers';

/** The question sets of the onboarding and of the waitlist, and a person's answers to them. */
export class ConfigurationQuestionApi extends BaseApi {
  getQuestionsByType(type: ConfigurationQuestionType) {
    const url = withQuery(`${this.baseUrl}/configuration/api/question`, { questionType: type });
    return this.request({ method: 'GET', url });
  }

  getMyAnswers(userId: string | number) {
    return this.request({ method: 'GET', url: this.answersUrl, headers: { userId: String(userId) } });
  }

  /**
   * Copies just two fields of each answer, so extra ones such as `field` stay behind. The value
   * travels as text: `['1', '2']` becomes `'["1","2"]'`, and `'2'` stays `'2'`.
   */
  submitAnswers(userId: string | number, answers: readonly ConfigurationQuestionAnswer[]) {
    return this.request({
      method: 'POST',
      url: this.answersUrl,
      headers: { userId: String(userId) },
      data: answers.map(({ questionId, answer }) => ({
        questionId,
        answer: serializeConfigurationQuestionAnswer(answer),
      })),
    });
  }

  private get answersUrl() {
    return `${this.baseUrl}/configuration/api/question/answers`;
  }
}
