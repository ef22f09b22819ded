interface HomeChatStart {
  /** Opens a new chat with its first message; gives nothing when none was started. */
  startChat: (message: string) => Promise<string | undefined>;
  clearInput: () => void;
}

let starting = false;

/** Turns a prompt of the home screen into a new chat. Tells whether one was started; otherwise all stays as it was. */
export async function startHomeChat(prompt: string, { startChat, clearInput }: HomeChatStart): Promise<boolean> {
  // The first start may still wait for the person's consent.
  if (starting) return false;
  starting = true;
  try {
    if (!(await startChat(prompt))) return false;
    clearInput();
    return true;
  } finally {
    starting = false;
  }
}
