/** A call or a message with a customer, from the phone of the employee who imported it. */
export interface Talk {
  /** The customer's id. */
  customer: number;
  kind: string;
  phone: string;
  time: string;
  /** What was written, or how long the call took. */
  text: string;
}
