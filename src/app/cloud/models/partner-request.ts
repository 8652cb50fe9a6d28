/** A company that wants its product to work with the maker's. */
export interface PartnerRequest {
  id?: number;
  fullName: string;
  email: string;
  phone: string;
  title: string;
  company: string;
  website: string;
  productName: string;
  harlundProductName: string;
  notes: string;
}
