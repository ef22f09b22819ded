import { done, failure, type Reply } from '../replies';
import { readRule } from '../rules';
import type { ServiceParts } from '../serviceParts';

/** A mistake in a control call belongs to the test that made it. */
function orRefuse(change: () => void): Reply {
  try {
    change();
    return done();
  } catch (error) {
    return failure(400, error instanceof Error ? error.message : String(error));
  }
}

/** How tests choose what the service answers, and read what it received. */
export function controls({ routes, state, rules, calls }: ServiceParts) {
  routes.open('POST /_local/next', ({ body }) => orRefuse(() => rules.add(readRule(body))));

  // The body replaces start data: user, settings, onboarding, chats, appSettings, chatGray.
  routes.open('POST /_local/reset', ({ body }) =>
    orRefuse(() => {
      state.reset(body);
      rules.clear();
      calls.length = 0;
    }),
  );

  routes.open('GET /_local/requests', () => ({ body: calls }));
}
