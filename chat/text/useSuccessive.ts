import { useState } from 'react';

/** A value that is worked out from its inputs and from its own last state, anew only when an input changes. */
export function useSuccessive<State>(inputs: readonly unknown[], next: (previous?: State) => State): State {
  const [held, setHeld] = useState(() => ({ inputs, state: next() }));
  if (inputs.every((input, index) => Object.is(input, held.inputs[index]))) return held.state;
  const state = next(held.state);
  setHeld({ inputs, state });
  return state;
}
