/** One signed-in account. Two are the same only when they are the same object: a new sign-in makes a new one. */
export class UserAccount {
  constructor(
    readonly userId: string,
    /** With its country code, without separators: "+989120000001". */
    readonly mobileNumber: string,
  ) {}
}
